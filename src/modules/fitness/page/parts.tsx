import type { ComponentProps, ReactNode } from 'react';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';

const TONES = {
  filled: 'bg-primary text-on-primary enabled:hover:brightness-110',
  tonal: 'bg-primary/10 text-primary enabled:hover:bg-primary/20',
  outlined: 'border border-outline-variant bg-surface enabled:hover:bg-surface-container',
  plain: 'text-primary enabled:hover:bg-primary/10',
  danger: 'text-error enabled:hover:bg-error/10',
};

interface PillButtonProps extends ComponentProps<'button'> {
  icon?: string;
  tone?: keyof typeof TONES;
  isBusy?: boolean;
}

/** As wide as its text. */
export function PillButton({
  icon,
  tone = 'tonal',
  isBusy,
  disabled,
  className = '',
  children,
  ...rest
}: PillButtonProps) {
  return (
    <button
      type="button"
      {...rest}
      disabled={disabled || isBusy}
      aria-busy={isBusy || undefined}
      className={`flex min-h-11 max-w-full shrink-0 items-center justify-center gap-1.5 rounded-full px-4 text-sm font-semibold transition enabled:active:scale-95 disabled:opacity-50 ${TONES[tone]} ${className}`}
    >
      {isBusy ? (
        <Spinner size="sm" color="border-current border-t-transparent" />
      ) : (
        icon && <Icon name={icon} size={18} />
      )}
      {children}
    </button>
  );
}

/** Stands where a list inside a sheet would. */
export function Note({ icon, children }: { icon: string; children: ReactNode }) {
  return (
    <div className="flex flex-col items-center gap-2 px-4 py-8 text-center text-sm text-on-surface-variant">
      <Icon name={icon} size={32} />
      {children}
    </div>
  );
}

export function Loading({ children }: { children: string }) {
  return (
    <div className="flex flex-col items-center gap-3 py-8 text-center text-sm text-on-surface-variant">
      <Spinner />
      {children}
    </div>
  );
}

interface FigureProps {
  label: string;
  value: ReactNode;
  icon?: string;
  /** A text colour for the value. */
  color?: string;
  children?: ReactNode;
}

export function Figure({ label, value, icon, color = '', children }: FigureProps) {
  return (
    <div className="flex min-w-0 flex-col rounded-2xl bg-surface-container p-4">
      <p className="flex grow items-start justify-between gap-2 text-sm text-on-surface-variant">
        <span className="min-w-0">{label}</span>
        {icon && <Icon name={icon} size={20} />}
      </p>
      <p className={`mt-1 text-2xl font-bold tabular-nums ${color}`}>{value}</p>
      {children}
    </div>
  );
}
