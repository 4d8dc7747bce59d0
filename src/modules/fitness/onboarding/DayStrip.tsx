/*
 * Seven buttons, Monday first, that show which days of a week are for training or rest and report
 * the day that is pressed; the caller holds both the week and the selection.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { dayName } from '../page/texts';
import { MONDAY_FIRST, type PartialWeek, type Weekday } from '../rules/week';

interface DayStripProps {
  week: PartialWeek;
  selected: Weekday;
  onSelect: (weekday: Weekday) => void;
}

export function DayStrip({ week, selected, onSelect }: DayStripProps) {
  const { t } = useTranslation();
  return (
    <div className="grid grid-cols-7 gap-1">
      {MONDAY_FIRST.map((weekday) => {
        // The full name is the tooltip; the button shows its first three letters, "Mon" for
        // "Monday".
        const name = dayName(t, weekday);
        // A day missing from `week` gives undefined and is shown as training.
        const isRest = week[weekday]?.isRest;
        // Used only while the day isn't selected. A selected day has the same colours either way,
        // so its icon tells rest from training.
        const idle = isRest
          ? 'text-on-surface-variant hover:bg-surface-container'
          : 'bg-primary/10 text-primary';
        return (
          <button
            key={weekday}
            type="button"
            title={name}
            aria-pressed={weekday === selected}
            onClick={() => onSelect(weekday)}
            className={`flex flex-col items-center gap-1 rounded-xl py-2.5 text-[min(0.75rem,4vw)] font-semibold transition-colors ${weekday === selected ? 'bg-primary text-on-primary' : idle}`}
          >
            {name.slice(0, 3)}
            <Icon
              name={isRest ? 'coffee' : 'fitness_center'}
              size={18}
              label={t(isRest ? 'fitnessOnboarding.rest' : 'fitnessOnboarding.training')}
            />
          </button>
        );
      })}
    </div>
  );
}
