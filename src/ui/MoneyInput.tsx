/*
 * Lets an amount be typed as text and rewrites the field after each change. The input is read into
 * digits, written back in the form of the current language, and then reported as a number or null.
 * While somebody types, `typing` wins over the formatted `value`; leaving the field clears it, so
 * the parent's `value` shows again.
 */
import { type ChangeEvent, type ReactNode, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { amountOf, caretIn, formatAmount, readDigits, readKeystroke, writeDigits } from './amount';
import { Field } from './Field';

interface MoneyInputProps {
  label?: ReactNode;
  value: number | null;
  /** `null` when the field is empty. */
  onChange: (amount: number | null) => void;
  /** Shown before the amount: a symbol or a code. */
  currency?: string;
  /** At most 2. */
  decimals?: number;
  /** Ignores a minus sign. */
  unsigned?: boolean;
  error?: unknown;
  hint?: ReactNode;
  placeholder?: string;
  id?: string;
  disabled?: boolean;
  autoFocus?: boolean;
  className?: string;
}

/** A number typed with a comma or a point; the field always shows what it has understood. */
export function MoneyInput({
  label,
  value,
  onChange,
  currency,
  decimals = 2,
  unsigned,
  error,
  hint,
  id,
  placeholder = '0',
  className = '',
  ...rest
}: MoneyInputProps) {
  const { t, language } = useTranslation();
  // Undefined when nobody is typing. A number cannot hold half-typed text, since 1.5 and 1.50 are
  // the same value, so the text is kept apart.
  const [typing, setTyping] = useState<string>();
  const [isUnreadable, setUnreadable] = useState(false);
  // An amount of 0 is written out; only null empties the field and lets the placeholder show.
  const shown = value === null ? '' : formatAmount(value, language, decimals);

  const type = ({ target: input, nativeEvent }: ChangeEvent<HTMLInputElement>) => {
    const { inputType, data } = nativeEvent as InputEvent;
    // A deletion counts as an empty key and one typed character as itself. Anything else, such as
    // a longer paste, is undefined and has the whole text read afresh.
    const key = inputType?.startsWith('delete') ? '' : data?.length === 1 ? data : undefined;
    const caret = input.selectionStart ?? input.value.length;
    const digits =
      key === undefined
        ? readDigits(input.value)
        : readKeystroke(input.value, key, caret, language);
    // Only text read as a whole can raise the error; a single key that makes no sense is dropped
    // and the former text comes back.
    setUnreadable(!digits && key === undefined);
    if (digits && unsigned) digits.sign = '';
    const text = digits ? writeDigits(digits, language) : (typing ?? shown);
    // Rewriting may change how many characters stand before the caret, so its place is found from
    // the text after it. That text must be taken before the field is overwritten below.
    const place = caretIn(text, input.value.slice(caret), language);
    // Left to React, the new text would send the caret to the end.
    input.value = text;
    input.setSelectionRange(place, place);
    // The field already shows its former text again, and the parent keeps the amount it had.
    if (!digits) return;
    setTyping(text);
    const amount = amountOf(digits);
    // Rounds by way of text: with 2 decimals, 3.14159 becomes "3.14" and then 3.14.
    onChange(amount === null ? null : Number(amount.toFixed(decimals)));
  };

  return (
    <Field
      label={label}
      error={error || (isUnreadable && t('common.controls.unreadableAmount'))}
      hint={hint}
      id={id}
    >
      {(control) => (
        <div className="relative">
          {currency && (
            <span className="pointer-events-none absolute inset-y-0 left-4 flex items-center text-on-surface-variant">
              {currency}
            </span>
          )}
          <input
            {...rest}
            {...control}
            type="text"
            inputMode="decimal"
            autoComplete="off"
            placeholder={placeholder}
            value={typing ?? shown}
            onChange={type}
            onFocus={(event) => event.target.select()}
            onBlur={() => setTyping(undefined)}
            style={currency ? { paddingLeft: `${currency.length * 0.7 + 1.6}rem` } : undefined}
            className={`control-field tabular-nums ${className}`}
          />
        </div>
      )}
    </Field>
  );
}
