/*
 * Settings cards for the recipe preferences: general choices, meal reminders, and diets and
 * allergies. The sections keep no state of their own: each reads `preferences` from the shared
 * store and writes a change back through `updatePreferences`, passing only the key it changes.
 * Defaults for values not yet stored are chosen while rendering and are not written until the user
 * changes something.
 */
import { showToast } from '@/core/notices';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { Select } from '@/ui/Select';
import { SettingsCard } from '@/ui/SettingsCard';
import { SettingsSwitch } from '@/ui/SettingsSwitch';
import { StoredOnly } from '@/ui/StoredOnly';
import { dietaryOf, type MealReminders, remindersOf } from '../data/preferences';
import { DIETARY_SWITCH_TAGS } from '../rules/book';
import { MealReminderFields } from '../shared/MealReminderFields';
import { dietOptions } from '../shared/options';

/**
 * An unset or empty diet shows as omnivore. The two switches default differently: metric compares
 * with `false`, so an unset value counts as on, while the filter uses `Boolean`, so an unset value
 * counts as off.
 */
export function GeneralSection() {
  const { t } = useTranslation();
  const { preferences, updatePreferences } = usePreferencesStore();
  return (
    <SettingsCard title={t('recipesSettings.generalPreferences')}>
      <div className="p-4">
        <Select
          label={t('recipesPreferences.defaultDiet')}
          options={dietOptions(t).map(({ value, label }) => ({
            value,
            label: value === 'omnivore' ? t('recipesPreferences.omnivore') : label,
          }))}
          value={preferences.recipes_diet || 'omnivore'}
          onChange={(diet) => void updatePreferences({ recipes_diet: diet })}
        />
      </div>
      <SettingsSwitch
        title={t('recipesSettings.useMetric')}
        description={<StoredOnly />}
        checked={preferences.recipes_use_metric !== false}
        onChange={(isOn) => void updatePreferences({ recipes_use_metric: isOn })}
      />
      <SettingsSwitch
        title={t('recipesSettings.filterByPrefs')}
        checked={Boolean(preferences.recipes_filter_by_prefs)}
        onChange={(isOn) => void updatePreferences({ recipes_filter_by_prefs: isOn })}
      />
    </SettingsCard>
  );
}

export function RemindersSection() {
  const { t } = useTranslation();
  const { preferences, updatePreferences } = usePreferencesStore();

  // The toast waits for the update, so a rejected one shows no confirmation. A `time` of "none"
  // means the reminder was switched off and picks the other text.
  async function save(reminders: MealReminders, time: string) {
    await updatePreferences({ recipes_meal_reminders: reminders });
    const text = time === 'none' ? 'reminderOff' : 'reminderSaved';
    showToast({ message: t(`recipesPreferences.${text}`, { time }), icon: 'alarm' });
  }

  return (
    <SettingsCard title={t('recipesPreferences.reminders')}>
      <div className="flex flex-col gap-5 p-4">
        <MealReminderFields value={remindersOf(preferences)} onChange={save} />
      </div>
    </SettingsCard>
  );
}

/**
 * Pairs the flag stored under `recipes_dietary` with its text key. A flag is also looked up in
 * `DIETARY_SWITCH_TAGS`, so renaming one affects both the stored choices and that lookup.
 */
const RESTRICTIONS = [
  ['vegetarian', 'recipesSettings.vegetarian'],
  ['glutenFree', 'recipesSettings.glutenFree'],
  ['nutFree', 'recipesSettings.nutFree'],
  ['dairyFree', 'recipesSettings.dairyFree'],
  ['soyFree', 'recipesPreferences.soyFree'],
  ['eggFree', 'recipesPreferences.eggFree'],
  ['shellfishFree', 'recipesPreferences.shellfishFree'],
] as const;

export function DietarySection() {
  const { t } = useTranslation();
  const { preferences, updatePreferences } = usePreferencesStore();
  // The flags are saved together as one object, so each change spreads the current ones first;
  // without that, switching on `nutFree` would drop a stored `vegetarian`. Flags without an entry
  // in `DIETARY_SWITCH_TAGS` carry the `StoredOnly` note.
  const dietary = dietaryOf(preferences);
  return (
    <SettingsCard title={t('recipesSettings.dietsAndAllergies')}>
      {RESTRICTIONS.map(([flag, label]) => (
        <SettingsSwitch
          key={flag}
          title={t(label)}
          description={!(flag in DIETARY_SWITCH_TAGS) && <StoredOnly />}
          checked={Boolean(dietary[flag])}
          onChange={(isOn) =>
            void updatePreferences({ recipes_dietary: { ...dietary, [flag]: isOn } })
          }
        />
      ))}
    </SettingsCard>
  );
}
