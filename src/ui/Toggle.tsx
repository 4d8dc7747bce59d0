/*
 * A switch that works with or without a parent holding its state. A press works out the opposite
 * of what is shown, stores it only if nobody else does, and then reports it and vibrates.
 */
import { type MouseEvent, useState } from 'react';
import { vibrate } from '@/core/platform/haptics';

interface ToggleProps {
  checked?: boolean;
  defaultChecked?: boolean;
  onChange?: (checked: boolean) => void;
  ariaLabel?: string;
  disabled?: boolean;
  /** The colour while it is on. */
  tone?: keyof typeof ON;
}

const ON = {
  primary: 'border-primary bg-primary *:bg-on-primary',
  warning: 'border-warning bg-warning *:bg-on-warning',
  error: 'border-error bg-error *:bg-on-error',
};

export function Toggle({
  checked,
  defaultChecked = false,
  onChange,
  ariaLabel,
  disabled,
  tone = 'primary',
}: ToggleProps) {
  const [own, setOwn] = useState(defaultChecked);
  // `checked` wins whenever it is given, `false` included, which is why this is `??` and not `||`.
  const on = checked ?? own;

  const press = (event: MouseEvent) => {
    // A switch in a row that can be pressed doesn't press the row too.
    event.stopPropagation();
    // With `checked` given, the switch moves only once the parent passes the new value.
    if (checked === undefined) setOwn(!on);
    onChange?.(!on);
    vibrate();
  };

  return (
    <button
      type="button"
      role="switch"
      aria-checked={on}
      aria-label={ariaLabel}
      disabled={disabled}
      onClick={press}
      className={`relative h-8 w-13 [--spacing:var(--glyph)] shrink-0 rounded-full border transition-colors duration-200 after:absolute after:-inset-y-1.5 after:inset-x-0 disabled:opacity-50 ${on ? ON[tone] : 'border-outline bg-surface-container-highest *:bg-outline'}`}
    >
      <span
        className={`absolute inset-y-0 left-1 my-auto size-5.5 rounded-full transition-transform duration-450 ease-spring ${on ? 'translate-x-5' : ''}`}
      />
    </button>
  );
}
