import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { TextInput } from '@/ui/TextInput';
import { Toggle } from '@/ui/Toggle';

interface Repeat {
  repeats: boolean;
  frequency: 'weekly' | 'monthly';
  /** Empty for no end. */
  until: string;
}

type Dated = Repeat & { date: string };

export const endsBeforeStart = ({ repeats, until, date }: Dated) =>
  repeats && until !== '' && until < date;

interface RepeatFieldsProps {
  draft: Dated;
  set: (changes: Partial<Repeat>) => void;
}

/** The fields that turn a transaction into a recurring payment. */
export function RepeatFields({ draft, set }: RepeatFieldsProps) {
  const { t } = useTranslation();
  return (
    <div className="space-y-4 rounded-2xl bg-surface-container p-4">
      <div className="flex items-center justify-between gap-3">
        <span className="font-medium">{t('transactionModal.recurring')}</span>
        <Toggle
          ariaLabel={t('transactionModal.recurring')}
          checked={draft.repeats}
          onChange={(repeats) => set({ repeats })}
        />
      </div>
      {draft.repeats && (
        <>
          <p className="text-sm text-on-surface-variant">{t('transactionModal.recurringHint')}</p>
          <OptionPicker
            ariaLabel={t('transactionModal.recurring')}
            value={draft.frequency}
            onChange={(frequency) => set({ frequency })}
            options={[
              { value: 'weekly', label: t('transactionModal.recurringWeekly') },
              { value: 'monthly', label: t('transactionModal.recurringMonthly') },
            ]}
          />
          <TextInput
            type="date"
            label={t('transactionModal.recurringUntil')}
            min={draft.date}
            value={draft.until}
            error={endsBeforeStart(draft) && t('financeForms.rule.endBeforeStart')}
            onChange={(event) => set({ until: event.target.value })}
          />
        </>
      )}
    </div>
  );
}
