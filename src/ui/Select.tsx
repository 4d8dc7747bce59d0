import type { ReactNode } from 'react';
import { Field } from './Field';
import { Icon } from './Icon';

export interface Option<Value extends string | number = string> {
  value: Value;
  label: string;
  icon?: string;
  /** A text colour for the icon; otherwise it has that of its label. */
  iconColor?: string;
  /** A second line, or a tooltip where there is no room for one. */
  description?: string;
  disabled?: boolean;
}

interface SelectProps<Value extends string | number> {
  label?: ReactNode;
  value: Value | null | undefined;
  onChange: (value: Value) => void;
  options: readonly Option<Value>[];
  /** Shown until something is chosen. */
  placeholder?: string;
  error?: unknown;
  hint?: ReactNode;
  id?: string;
  disabled?: boolean;
  ariaLabel?: string;
  className?: string;
}

/** One of many, through the browser's own list. For a few choices that deserve to be seen, `OptionPicker`. */
export function Select<Value extends string | number>({
  label,
  value,
  onChange,
  options,
  placeholder,
  error,
  hint,
  id,
  disabled,
  ariaLabel,
  className = '',
}: SelectProps<Value>) {
  const chosen = options.findIndex((option) => option.value === value);
  const choose = (index: string) => {
    const option = options[Number(index)];
    if (option) onChange(option.value);
  };
  return (
    <Field label={label} error={error} hint={hint} id={id}>
      {(control) => (
        <div className="relative">
          <select
            {...control}
            aria-label={ariaLabel}
            disabled={disabled}
            value={chosen < 0 ? '' : chosen}
            onChange={(event) => choose(event.target.value)}
            className={`control-field appearance-none truncate pr-11 ${className}`}
          >
            {chosen < 0 && (
              <option value="" disabled>
                {placeholder ?? ''}
              </option>
            )}
            {options.map((option, index) => (
              <option key={option.value} value={index} disabled={option.disabled}>
                {option.label}
              </option>
            ))}
          </select>
          <Icon
            name="expand_more"
            size={22}
            className="pointer-events-none absolute inset-y-0 right-3 my-auto text-on-surface-variant"
          />
        </div>
      )}
    </Field>
  );
}
