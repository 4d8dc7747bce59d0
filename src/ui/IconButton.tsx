import type { ComponentProps } from 'react';
import { Icon } from './Icon';
import { paused } from './paused';

const VARIANTS = {
  plain: 'text-on-surface-variant enabled:hover:bg-surface-container-high',
  tonal: 'bg-primary/10 text-primary enabled:hover:bg-primary/20',
  filled: 'bg-primary text-on-primary enabled:hover:brightness-110',
  danger: 'text-error enabled:hover:bg-error/10',
};

interface IconButtonProps extends Omit<ComponentProps<'button'>, 'children' | 'onClick'> {
  icon: ComponentProps<typeof Icon>['name'];
  /** The accessible name and the tooltip. */
  label: string;
  onPress: () => void;
  variant?: keyof typeof VARIANTS;
  /** Makes it a toggle, whose icon is filled while it is on. */
  pressed?: boolean;
  /** Of the icon; the button is always 44 px. */
  size?: number;
}

export function IconButton({
  icon,
  label,
  onPress,
  variant = 'plain',
  pressed,
  size,
  disabled,
  className = '',
  ...rest
}: IconButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      aria-pressed={pressed}
      title={label}
      {...rest}
      onClick={(event) => {
        // It often stands in a card that answers to a press itself.
        event.stopPropagation();
        onPress();
      }}
      {...paused(disabled)}
      className={`flex size-11 shrink-0 items-center justify-center rounded-full transition enabled:active:scale-95 disabled:opacity-40 ${VARIANTS[variant]} ${className}`}
    >
      <Icon name={icon} size={size} filled={pressed} />
    </button>
  );
}
