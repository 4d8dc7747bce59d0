/*
 * Draws a filter as a chip that is pressed to switch it, with an optional second button that takes
 * an active filter off. That second button disappears once the filter is off, so most of the logic
 * here keeps the focus and a hasty second press from going astray.
 */
import { useRef } from 'react';
import { Icon } from './Icon';
import { ignoreSecondPress } from './ignoreSecondPress';

/**
 * A press on the chip counts only when more than this has passed since clearing. Cleared at 1000,
 * a press at 1200 is dropped and one at 1400 goes through.
 */
const DOUBLE_PRESS_MS = 350;

interface FilterChipProps {
  label: string;
  active: boolean;
  onPress: () => void;
  icon?: string;
  variant?: 'primary' | 'secondary';
  /** Takes the filter off with a button of its own; `clearLabel` names it. */
  onClear?: () => void;
  /**
   * The clear button shows only an icon, so pass this along with `onClear`, or screen readers have
   * no name for it.
   */
  clearLabel?: string;
}

const ACTIVE = {
  primary: 'border-primary bg-primary text-on-primary',
  secondary: 'border-inverse-surface bg-inverse-surface text-inverse-on-surface',
};

export function FilterChip({
  label,
  active,
  onPress,
  icon,
  variant = 'secondary',
  onClear,
  clearLabel,
}: FilterChipProps) {
  const classes = active
    ? ACTIVE[variant]
    : 'border-outline-variant text-on-surface-variant hover:bg-surface-container';
  const chip = useRef<HTMLButtonElement>(null);
  // A ref, since changing it needs no new render. Zero lies so far back that the first press
  // passes.
  const clearedAt = useRef(0);
  return (
    <span className="flex max-w-full shrink-0 items-center">
      <button
        ref={chip}
        type="button"
        aria-pressed={active}
        // The key that took the filter off may still be held.
        onKeyDown={(event) => event.repeat && event.key === 'Enter' && event.preventDefault()}
        onClick={() => Date.now() - clearedAt.current > DOUBLE_PRESS_MS && onPress()}
        className={`flex min-h-11 min-w-0 items-center gap-1.5 rounded-full border px-4 py-1 pointer-fine:min-h-9 pointer-fine:px-3 text-sm font-medium text-left wrap-anywhere transition-colors ${classes}`}
      >
        {icon && <Icon name={icon} size={18} />}
        {label}
      </button>
      {active && onClear && (
        <button
          type="button"
          aria-label={clearLabel}
          onClickCapture={ignoreSecondPress}
          onClick={() => {
            // This button goes with the filter. The second half of a double press was meant for it, too.
            chip.current?.focus();
            // Set before `onClear`, so that the time is in place when the next press reaches the
            // chip.
            clearedAt.current = Date.now();
            onClear();
          }}
          className="flex size-11 animate-pop-in pointer-fine:size-9 items-center justify-center text-on-surface-variant"
        >
          <span className="flex size-7 items-center justify-center rounded-full bg-surface-container-high">
            <Icon name="close" size={16} />
          </span>
        </button>
      )}
    </span>
  );
}
