/*
 * Draws the part of the transaction form that makes a transaction repeat: a switch and, while it
 * is on, a frequency and an optional last date. It keeps no state of its own. What it shows comes
 * in as props, and each change goes out through `set` as a partial object for the parent to merge.
 */
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { TextInput } from '@/ui/TextInput';
import { Toggle } from '@/ui/Toggle';
import type { Frequency } from '../rules/recurrence';
import type { Repetition, useRepetition } from './useRepetition';

/**
 * Has a text for all four frequencies although fewer are offered, since `ownFrequency` can bring
 * in one of the others.
 */
const frequencies = {
  daily: 'transactionModal.recurringDaily',
  weekly: 'transactionModal.recurringWeekly',
  monthly: 'transactionModal.recurringMonthly',
  yearly: 'transactionModal.recurringYearly',
} as const;

/**
 * Derived from the hook's result, so that a caller can take `rules` out and spread the rest in.
 */
interface RepeatFieldsProps extends Omit<ReturnType<typeof useRepetition>, 'rules'> {
  set: (changes: Partial<Repetition>) => void;
}

/** The fields that turn a transaction into a recurring payment. */
export function RepeatFields({
  value,
  set,
  start,
  ownFrequency,
  endsBeforeStart,
}: RepeatFieldsProps) {
  const { t } = useTranslation();
  // The set drops duplicates: an own frequency of 'yearly' gives three choices, while 'weekly',
  // 'monthly' or none gives two.
  const offered = new Set<Frequency>(['weekly', 'monthly', ownFrequency ?? 'monthly']);
  return (
    <div className="space-y-4 rounded-2xl bg-surface-container p-4">
      <div className="flex items-center justify-between gap-3">
        <span className="font-medium">{t('transactionModal.recurring')}</span>
        <Toggle
          ariaLabel={t('transactionModal.recurring')}
          checked={value.repeats}
          onChange={(repeats) => set({ repeats })}
        />
      </div>
      {value.repeats && (
        <>
          <p className="text-sm text-on-surface-variant">{t('transactionModal.recurringHint')}</p>
          <OptionPicker
            ariaLabel={t('transactionModal.recurring')}
            value={value.frequency}
            onChange={(frequency) => set({ frequency })}
            options={[...offered].map((one) => ({ value: one, label: t(frequencies[one]) }))}
          />
          <TextInput
            type="date"
            label={t('transactionModal.recurringUntil')}
            min={start}
            value={value.until}
            error={endsBeforeStart && t('financeForms.rule.endBeforeStart')}
            onChange={(event) => set({ until: event.target.value })}
          />
        </>
      )}
    </div>
  );
}
