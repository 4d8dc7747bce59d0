import { type ReactNode, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { formatAmount, parseAmount } from './amount';
import { Field } from './Field';

interface MoneyInputProps {
  label?: ReactNode;
  value: number | null;
  /** `null` when the field is empty or holds no number. */
  onChange: (amount: number | null) => void;
  /** Shown before the amount: a symbol or a code. */
  currency?: string;
  decimals?: number;
  error?: unknown;
  hint?: ReactNode;
  placeholder?: string;
  id?: string;
  disabled?: boolean;
  autoFocus?: boolean;
  className?: string;
}

/** A number typed with a comma or a point; once left, the field shows it as the language writes it. */
export function MoneyInput({
  label,
  value,
  onChange,
  currency,
  decimals = 2,
  error,
  hint,
  id,
  placeholder = '0',
  className = '',
  ...rest
}: MoneyInputProps) {
  const { language } = useTranslation();
  const [typing, setTyping] = useState<string>();
  const shown = value === null ? '' : formatAmount(value, language, decimals);

  const type = (text: string) => {
    setTyping(text);
    const amount = parseAmount(text, language);
    onChange(amount === null ? null : Number(amount.toFixed(decimals)));
  };

  return (
    <Field label={label} error={error} hint={hint} id={id}>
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
            onChange={(event) => type(event.target.value)}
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
