/*
 * Renders a rounded button whose look comes from a named `tone` or from free classes in `color`,
 * which wins when both are given. While `isBusy`, a spinner takes the place of the icon and the
 * children stay. Being disabled and being busy go through `paused` as one condition.
 */
import type { ComponentProps } from 'react';
import { Icon } from './Icon';
import { paused } from './paused';
import { Spinner } from './Spinner';

/**
 * Hovering changes the brightness and not the colour, so it suits any background, including one
 * the caller passes in `color`.
 */
const FILL = 'px-4 enabled:hover:brightness-95 dark:enabled:hover:brightness-110';

/**
 * Each tone brings its own side padding, narrower for the two without a background, so the shared
 * classes of the button set none.
 */
const TONES = {
  filled: `${FILL} bg-primary text-on-primary`,
  tonal: 'bg-primary/10 px-4 text-primary enabled:hover:bg-primary/20',
  neutral: `${FILL} bg-surface-container-high`,
  success: `${FILL} bg-success/10 text-success`,
  warning: `${FILL} bg-warning/10 text-warning`,
  error: `${FILL} bg-error/10 text-error`,
  outlined: 'border border-outline-variant bg-surface px-4 enabled:hover:bg-surface-container',
  plain: 'px-3 text-primary enabled:hover:bg-primary/10',
  danger: 'px-3 text-error enabled:hover:bg-error/10',
};

interface PillButtonProps extends ComponentProps<'button'> {
  icon?: string;
  /** `plain` and `danger` have no background. */
  tone?: keyof typeof TONES;
  /** Background and text classes, in place of a tone. */
  color?: string;
  isBusy?: boolean;
}

/** A button as wide as its text, beside a heading or in a row of actions. */
export function PillButton({
  icon,
  tone = 'tonal',
  color,
  isBusy,
  disabled,
  className = '',
  children,
  ...rest
}: PillButtonProps) {
  // The default type keeps the button from submitting a form around it; a `type` from the caller
  // replaces it, because `rest` is spread afterwards.
  return (
    <button
      type="button"
      {...rest}
      {...paused(disabled || isBusy)}
      aria-busy={isBusy || undefined}
      className={`flex min-h-11 max-w-full shrink-0 touch-manipulation items-center justify-center gap-1.5 rounded-full py-1 text-sm font-semibold max-[11em]:text-xs transition enabled:active:scale-95 disabled:opacity-50 ${color ? `${FILL} ${color}` : TONES[tone]} ${className}`}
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
