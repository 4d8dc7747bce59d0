/*
 * Lets the user pick how many days ahead a reminder comes: a preset number, none, or a typed
 * number. The parent owns the value, while the picker remembers whether the free field is open and
 * which number it last held. Both are taken from `value` on mount only, so a parent that wants
 * them worked out again has to remount the picker.
 */
import { type ReactNode, useState } from 'react';
import { clamp } from '@/core/numbers';
import { type Translate, useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { StoredOnly } from '@/ui/StoredOnly';

const MOST_DAYS = 30;
const OWN = 'own';

interface ReminderPickerProps {
  label: ReactNode;
  /** Days before the payment. */
  value: number;
  onChange: (days: number) => void;
  /** Numbers of days that have a button of their own. */
  choices: readonly number[];
  /** The value that stands for no reminder. */
  none: number;
  /** Also takes any other number of days. */
  takesOwn?: boolean;
}

export function ReminderPicker({
  label,
  value,
  onChange,
  choices,
  none,
  takesOwn = true,
}: ReminderPickerProps) {
  const { t } = useTranslation();
  // With choices 1, 2 and 3, a value of 7 opens the free field, while 2 or -1 doesn't.
  const [isOwn, setOwn] = useState(takesOwn && value > Math.max(...choices));
  const [ownDays, setOwnDays] = useState(isOwn ? value : 5);

  // Going back to the free field reports the number it last held, or 5 if it hasn't been used, so
  // the parent's value matches what is shown.
  const choose = (choice: number | typeof OWN) => {
    setOwn(choice === OWN);
    onChange(choice === OWN ? ownDays : choice);
  };
  const typeDays = (days: number) => {
    setOwnDays(days);
    onChange(days);
  };

  return (
    <div className="space-y-3">
      <OptionPicker<number | typeof OWN>
        label={label}
        value={isOwn ? OWN : value}
        onChange={choose}
        options={[
          ...choices.map((days) => ({ value: days, label: daysText(t, days) })),
          ...(takesOwn ? [{ value: OWN, label: t('financeForms.reminder.custom') } as const] : []),
          { value: none, label: t('financeForms.reminder.none') },
        ]}
      />
      {isOwn && <DaysField value={ownDays} onChange={typeDays} />}
      <StoredOnly />
    </div>
  );
}

export function daysText(t: Translate, days: number): string {
  if (days === 0) return t('financeForms.reminder.sameDay');
  if (days === 1) return t('financeForms.reminder.oneDay');
  return t('financeForms.reminder.days', { n: days });
}

interface DaysFieldProps {
  value: number;
  onChange: (days: number) => void;
}

function DaysField({ value, onChange }: DaysFieldProps) {
  const { t } = useTranslation();
  const [isEmpty, setEmpty] = useState(false);
  const type = (text: string) => {
    // An emptied field reports 1 to the parent but is shown empty until the next input or until
    // focus leaves. Without this flag the 1 would appear at once and get in the way of typing a
    // new number.
    setEmpty(text === '');
    // Text without a number and 0 both fall back to 1; 45 is cut to 30 and -4 is raised to 1.
    onChange(clamp(Number.parseInt(text, 10) || 1, 1, MOST_DAYS));
  };
  return (
    <label className="flex animate-rise-in items-center gap-3 text-sm">
      {t('financeForms.reminder.notify')}
      <input
        type="number"
        inputMode="numeric"
        min={1}
        max={MOST_DAYS}
        value={isEmpty ? '' : value}
        onChange={(event) => type(event.target.value)}
        onBlur={() => setEmpty(false)}
        className="control-field w-20 text-center tabular-nums"
      />
      {t('financeForms.reminder.daysBefore')}
    </label>
  );
}
