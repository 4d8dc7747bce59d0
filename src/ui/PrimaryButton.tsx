/*
 * Renders a button that swaps its content for a spinner while `loading`. `disabled` is set
 * directly and `loading` goes through `paused`, whose props are spread later and win where both
 * set the same one.
 */
import type { ButtonHTMLAttributes, ReactNode } from 'react';
import { Icon } from './Icon';
import { paused } from './paused';
import { Spinner } from './Spinner';

export interface PrimaryButtonProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  loading?: boolean;
  /**
   * Without it, the usual children stay beside the spinner.
   */
  loadingText?: ReactNode;
  icon?: string;
  /**
   * Accepts any string while editors still suggest the two names; all but `secondary` look
   * primary.
   */
  variant?: 'primary' | 'secondary' | (string & {});
}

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
  // The key of the inner span changes with `loading`, so React mounts a new span and its entrance
  // animation plays at each switch.
  return (
    <button
      {...rest}
      type={type}
      disabled={disabled}
      {...paused(loading)}
      aria-busy={loading || undefined}
      className={`control-button ${variant === 'secondary' ? 'control-button-secondary' : 'control-button-primary'} ${className}`}
    >
      <span
        key={loading ? 'loading' : 'ready'}
        className="flex min-w-0 animate-pop-in items-center justify-center gap-2"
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
