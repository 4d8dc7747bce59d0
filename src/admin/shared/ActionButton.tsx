/*
 * Renders a button in one of the console's tones, with an optional icon that gives way to a
 * spinner while the action runs.
 */
import type { ComponentProps } from 'react';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { TONES, type Tone } from './tones';

interface ActionButtonProps extends ComponentProps<'button'> {
  icon?: string;
  /** `filled` for the main action of a block. */
  tone?: Tone | 'filled';
  /**
   * Also disables the button, whatever `disabled` says.
   */
  isBusy?: boolean;
}

/** A button as wide as its text, for the console's rows of actions. */
export function ActionButton({
  icon,
  tone = 'primary',
  isBusy = false,
  disabled,
  className = '',
  children,
  ...rest
}: ActionButtonProps) {
  const colors = tone === 'filled' ? 'bg-primary text-on-primary' : TONES[tone];
  // The order of the props matters: `type` comes before `rest`, so a caller can still make it a
  // submit button, while the busy state comes after it and can't be overridden.
  return (
    <button
      type="button"
      {...rest}
      disabled={disabled || isBusy}
      aria-busy={isBusy || undefined}
      className={`inline-flex min-h-11 items-center justify-center gap-2 rounded-full px-4 py-2 text-sm font-semibold transition enabled:hover:brightness-95 enabled:active:scale-[0.98] disabled:opacity-50 dark:enabled:hover:brightness-110 ${colors} ${className}`}
    >
      {isBusy ? (
        <Spinner size="sm" color="border-current border-t-transparent" />
      ) : (
        icon && <Icon name={icon} size={20} />
      )}
      {children}
    </button>
  );
}
