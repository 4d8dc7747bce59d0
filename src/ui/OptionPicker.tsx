/*
 * Draws a group of radio buttons in one of three looks. The choice belongs to the parent: `value`
 * marks the checked option and a press calls `onChange`. Each radio is invisible but covers its
 * whole label, so the browser supplies focus, keys and checked state, and the `has-*` classes show
 * them on the label.
 */
import { type ReactNode, useId } from 'react';
import { Icon } from './Icon';
import type { Option } from './Select';

interface OptionPickerProps<Value extends string | number> {
  /** Names the group; hidden when `ariaLabel` is given instead. */
  label?: ReactNode;
  /**
   * Without a `label`, this is the only name the group has for screen readers.
   */
  ariaLabel?: string;
  /**
   * Compared strictly with each option; null, undefined or an unknown value leaves every radio
   * unchecked.
   */
  value: Value | null | undefined;
  onChange: (value: Value) => void;
  /**
   * Their values must differ, since each serves as the React key and decides which radio is
   * checked.
   */
  options: readonly Option<Value>[];
  /** Pills that wrap, equal parts of one bar, or a column of cards with descriptions. */
  variant?: 'chips' | 'segments' | 'cards';
  /**
   * Disables the whole group through the fieldset; an option can also be disabled alone.
   */
  disabled?: boolean;
}

/**
 * Needs the same keys as `ITEM`, because one variant picks from both.
 */
const GROUP = {
  chips: 'flex flex-wrap gap-2',
  segments: 'flex flex-wrap gap-1 rounded-2xl bg-surface-container p-1',
  cards: 'flex flex-col gap-2',
};

/**
 * The chosen look follows the state of the radio inside the label, not a comparison in the code,
 * so the input must stay within its label.
 */
const ITEM = {
  chips:
    'rounded-full border border-outline-variant px-4 wrap-anywhere has-checked:border-primary has-checked:bg-primary has-checked:text-on-primary',
  segments:
    'flex-1 justify-center rounded-xl px-2 text-on-surface-variant has-checked:bg-surface has-checked:text-primary has-checked:shadow-sm',
  cards:
    'rounded-2xl border border-outline-variant p-4 has-checked:border-primary has-checked:bg-primary/10',
};

/** One of a few, all in sight: radio buttons, so the arrow keys move the choice. */
export function OptionPicker<Value extends string | number>({
  label,
  ariaLabel,
  value,
  onChange,
  options,
  variant = 'chips',
  disabled,
}: OptionPickerProps<Value>) {
  // A shared name makes the radios one group, in which checking one clears the others. A generated
  // one keeps two pickers on a page from clearing each other.
  const name = useId();
  return (
    <fieldset disabled={disabled} aria-label={ariaLabel} className="min-w-0 disabled:opacity-60">
      {label && (
        <legend className="mb-1.5 text-sm font-medium text-on-surface-variant">{label}</legend>
      )}
      <div className={GROUP[variant]}>
        {options.map((option) => (
          <label
            key={option.value}
            className={`relative flex min-h-11 cursor-pointer items-center gap-2 py-2 text-sm font-medium transition-colors has-focus-visible:outline-2 has-focus-visible:outline-offset-2 has-focus-visible:outline-primary has-disabled:cursor-default ${ITEM[variant]}`}
          >
            <input
              type="radio"
              name={name}
              checked={option.value === value}
              disabled={option.disabled}
              onChange={() => onChange(option.value)}
              className="absolute inset-0 size-full cursor-pointer opacity-0"
            />
            {option.icon && (
              <Icon
                name={option.icon}
                size={variant === 'cards' ? 24 : 20}
                className={option.iconColor}
              />
            )}
            <span className="min-w-0">
              <span className="block">{option.label}</span>
              {variant === 'cards' && option.description && (
                <span className="block font-normal text-on-surface-variant">
                  {option.description}
                </span>
              )}
            </span>
          </label>
        ))}
      </div>
    </fieldset>
  );
}
