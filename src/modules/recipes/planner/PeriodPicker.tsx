/*
 * Renders the switch between weekly and monthly planning, the arrows for moving back and forth
 * and, in monthly mode, a tab for each week. It keeps no state: values are read from the period
 * object and changes go back through its methods.
 */
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { OptionPicker } from '@/ui/OptionPicker';
import { Tabs } from '@/ui/Tabs';
import { weekRange } from '../rules/meals';
import type { Period, PlanMode } from './usePeriod';

/**
 * A tab's value is its week's index in period.weeks, and choose receives that index. The label
 * counts from 1, so the third week has value 2 and shows 3.
 */
export function PeriodPicker({ period }: { period: Period }) {
  const { t } = useTranslation();
  const isWeekly = period.mode === 'weekly';
  // A function, so the month is formatted only when monthly mode shows it. The locale comes from
  // the texts.
  const monthLabel = () =>
    period.month.toLocaleDateString(t('common.locale'), { month: 'long', year: 'numeric' });
  return (
    <>
      <div className="text-center">
        <OptionPicker<PlanMode>
          variant="segments"
          ariaLabel={t('mealPlanner.mode')}
          options={[
            { value: 'weekly', label: t('mealPlanner.weekly') },
            { value: 'monthly', label: t('mealPlanner.monthly') },
          ]}
          value={period.mode}
          onChange={period.changeMode}
        />
      </div>
      <div className="-my-1 flex items-center justify-between">
        <IconButton icon="chevron_left" label={t('common.prev')} onPress={() => period.move(-1)} />
        <p aria-live="polite" className="text-lg font-semibold first-letter:uppercase">
          {isWeekly ? weekRange(period.monday) : monthLabel()}
        </p>
        <IconButton icon="chevron_right" label={t('common.next')} onPress={() => period.move(1)} />
      </div>
      {!isWeekly && (
        <Tabs
          label={t('mealPlanner.weeks')}
          tabs={period.weeks.map((monday, value) => ({
            value,
            label: (
              <span className="-mx-2 py-1">
                {t('mealPlanner.week', { n: value + 1 })}{' '}
                <span className="block text-xs font-normal">{weekRange(monday, '-')}</span>
              </span>
            ),
          }))}
          value={period.chosen}
          onChange={period.choose}
        />
      )}
    </>
  );
}
