/*
 * Lets the user pick the daily goals for water and sleep from fixed options. The current values
 * come from useGoals, and a pick goes through choose, which starts saving the preference and shows
 * the toast at once. The section keeps no state of its own, so the marked option follows the goals
 * that useGoals returns.
 */
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { SettingsCard } from '@/ui/SettingsCard';
import { useGoals } from '../data/preferences';
import { choose } from './choose';

/**
 * Turns glasses into the litres of the label: 6 glasses give 6 / 4 = 1.5.
 */
const GLASSES_A_LITRE = 4;

export function GoalsSection() {
  const { t } = useTranslation();
  const goals = useGoals();
  return (
    <SettingsCard title={t('selfcareSettings.dailyGoals')}>
      <div className="p-4">
        <OptionPicker
          label={t('selfcareSettings.goals.water')}
          value={goals.water}
          options={[4, 6, 8, 10, 12].map((n) => ({
            value: n,
            label: t('selfcareSettings.goals.glasses', { n, litres: n / GLASSES_A_LITRE }),
          }))}
          onChange={(glasses) =>
            choose(
              { selfcare_water_goal: glasses },
              { message: t('selfcareSettings.goals.waterSaved'), icon: 'water_drop' },
            )
          }
        />
      </div>
      <div className="p-4">
        <OptionPicker
          label={t('selfcareSettings.goals.sleep')}
          value={goals.sleep}
          options={[6, 7, 8, 9, 10].map((value) => ({ value, label: `${value}h` }))}
          onChange={(hours) =>
            choose(
              { selfcare_sleep_goal: hours },
              { message: t('selfcareSettings.goals.sleepSaved'), icon: 'bedtime' },
            )
          }
        />
      </div>
    </SettingsCard>
  );
}
