/*
 * Offers a time input, with three presets, for each of breakfast, lunch and dinner. It keeps no
 * state: a change is laid over the given reminders and handed up whole, along with the new time.
 */
import { useTranslation } from '@/core/texts';
import { StoredOnly } from '@/ui/StoredOnly';
import { TimeInput } from '@/ui/TimeInput';
import type { MealReminders } from '../data/preferences';
import { MEAL_LABELS } from './options';

/**
 * Each meal name indexes both MEAL_LABELS and the reminders, so the three must keep the same keys.
 */
const PRESETS = [
  ['breakfast', ['07:00', '08:00', '09:00']],
  ['lunch', ['12:00', '13:00', '14:00']],
  ['dinner', ['19:00', '20:00', '21:00']],
] as const;

interface MealReminderFieldsProps {
  value: MealReminders;
  /** Also gets the one time that has changed. */
  onChange: (reminders: MealReminders, time: string) => void;
}

export function MealReminderFields({ value, onChange }: MealReminderFieldsProps) {
  const { t } = useTranslation();
  return (
    <>
      <StoredOnly />
      {PRESETS.map(([meal, presets]) => (
        <TimeInput
          key={meal}
          allowNone
          label={t(MEAL_LABELS[meal])}
          presets={presets}
          value={value[meal]}
          onChange={(time) => onChange({ ...value, [meal]: time }, time)}
        />
      ))}
    </>
  );
}
