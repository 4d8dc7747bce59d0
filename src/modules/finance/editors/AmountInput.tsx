/*
 * Wraps the money input for a transaction's amount, with the currency's code beside the label and
 * its symbol in the field.
 */
import type { ReactNode } from 'react';
import { currencySymbol } from '@/core/formats';
import { MoneyInput } from '@/ui/MoneyInput';

/**
 * Typing 1,500,000,000 reports 999,999,999.
 */
const LARGEST = 999_999_999;

interface AmountInputProps {
  label: ReactNode;
  currency: string;
  value: number | null;
  /**
   * Null means an empty field. It skips the cap, because Math.min would turn it into 0.
   */
  onChange: (amount: number | null) => void;
  hint?: ReactNode;
  className?: string;
}

/** The amount is never negative: the transaction's type gives its direction. */
export function AmountInput({ label, currency, onChange, ...field }: AmountInputProps) {
  return (
    <MoneyInput
      {...field}
      unsigned
      label={
        <span className="flex items-center gap-2">
          {label}
          <span className="rounded-full bg-surface-container-high px-2 py-0.5 text-xs font-semibold">
            {currency}
          </span>
        </span>
      }
      currency={currencySymbol(currency)}
      onChange={(amount) => onChange(amount === null ? null : Math.min(amount, LARGEST))}
    />
  );
}
