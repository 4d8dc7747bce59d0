import type { ButtonHTMLAttributes, ReactNode } from 'react';
import { Icon } from './Icon';
import { Spinner } from './Spinner';

export interface PrimaryButtonProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  loading?: boolean;
  loadingText?: ReactNode;
  icon?: string;
  variant?: 'primary' | 'secondary' | (string & {});
}

const PRIMARY =
  'bg-primary text-on-primary shadow-sm shadow-primary/25 enabled:hover:brightness-110';
const SECONDARY =
  'border border-outline-variant bg-surface text-on-surface enabled:hover:bg-surface-container';

export function PrimaryButton({
  children,
  loading = false,
  loadingText,
  icon,
  variant = 'primary',
  disabled,
  className = '',
  type = 'button',
  ...rest
}: PrimaryButtonProps) {
  return (
    <button
      {...rest}
      type={type}
      disabled={loading || disabled}
      aria-busy={loading || undefined}
      className={`flex min-h-12 w-full items-center justify-center rounded-full px-6 py-3 font-semibold transition duration-150 enabled:active:scale-[0.98] disabled:opacity-50 ${variant === 'secondary' ? SECONDARY : PRIMARY} ${className}`}
    >
      <span
        key={loading ? 'loading' : 'ready'}
        className="flex animate-pop-in items-center justify-center gap-2"
      >
        {loading ? (
          <>
            <Spinner size="sm" color="border-current border-t-transparent" />
            {loadingText ?? children}
          </>
        ) : (
          <>
            {children}
            {icon && <Icon name={icon} size={20} />}
          </>
        )}
      </span>
    </button>
  );
}
