/*
 * Shows the workout and reminder settings and saves each one as soon as it is changed, without a
 * submit button. Most values come from the preferences store and go back through
 * `updatePreferences`, with a default filled in at render when one is missing. The one-rep-max
 * formula takes another path: it is read once into local state and written by its own function.
 * Changing the reminder or the formula also shows a notice.
 */
import { useState } from 'react';
import { showToast } from '@/core/notices';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { Select } from '@/ui/Select';
import { SettingsCard } from '@/ui/SettingsCard';
import { SettingsSwitch } from '@/ui/SettingsSwitch';
import { StoredOnly } from '@/ui/StoredOnly';
import { TimeInput } from '@/ui/TimeInput';
import {
  DEFAULT_REMINDER_TIME,
  DEFAULT_WEIGHT_INTERVAL,
  readFormula,
  saveFormula,
  WEIGHT_INTERVALS,
} from '../data/preferences';
import { FORMULAS, type Formula } from '../rules/oneRepMax';

/**
 * In seconds. The fallback of 90 used below has to stay in this list, or a user without a stored
 * value would have a value that matches no option.
 */
const REST_SECONDS = [30, 45, 60, 90, 120, 180];

export function SessionSection() {
  const { t } = useTranslation();
  const { preferences, updatePreferences } = usePreferencesStore();
  // `readFormula` is passed, not called, so React runs it for the first render alone.
  const [formula, setFormula] = useState(readFormula);

  // The time input reports "no reminder" as the text 'none'. It is stored as it is: an empty value
  // would be replaced by the default time at the next render, so it couldn't stand for "off".
  const saveReminder = (time: string) => {
    void updatePreferences({ fitness_reminder_time: time });
    const message =
      time === 'none'
        ? t('fitnessSettings.session.reminderOff')
        : t('fitnessSettings.session.reminderSaved', { time });
    showToast({ message, icon: 'alarm' });
  };
  // Both calls are needed: the state moves the controlled select to the new choice, and
  // `saveFormula` keeps the choice for the next time the section is mounted.
  const chooseFormula = (chosen: Formula) => {
    setFormula(chosen);
    saveFormula(chosen);
    showToast({
      message: t('fitnessSettings.session.formulaSaved', { name: chosen.toUpperCase() }),
      icon: 'analytics',
    });
  };

  // The operators that fill in defaults differ on purpose of the value. `??` lets a stored 0
  // through, which matters for the weight interval, where 0 is a value in use. `||` also replaces
  // an empty reminder time. `!== false` makes a missing switch count as on, so only an explicit
  // false turns it off.
  return (
    <SettingsCard title={t('fitnessSettings.session.title')}>
      <div className="p-4">
        <OptionPicker
          variant="segments"
          label={t('fitnessSettings.defaultRestTimer')}
          value={preferences.fitness_rest_timer ?? 90}
          onChange={(seconds) => void updatePreferences({ fitness_rest_timer: seconds })}
          options={REST_SECONDS.map((value) => ({ value, label: `${value}s` }))}
        />
        <StoredOnly />
      </div>
      <div className="p-4">
        <h3 className="font-medium">{t('fitnessSettings.session.reminder')}</h3>
        <StoredOnly />
        <TimeInput
          allowNone
          label={t('fitnessSettings.session.reminderDesc')}
          value={preferences.fitness_reminder_time || DEFAULT_REMINDER_TIME}
          onChange={saveReminder}
        />
      </div>
      <SettingsSwitch
        title={t('fitnessSettings.session.autoTimer')}
        description={t('fitnessSettings.session.autoTimerDesc')}
        checked={preferences.fitness_auto_timer !== false}
        onChange={(on) => void updatePreferences({ fitness_auto_timer: on })}
      />
      <SettingsSwitch
        title={t('fitnessSettings.session.metric')}
        description={
          <>
            {t('fitnessSettings.session.metricDesc')}
            <StoredOnly />
          </>
        }
        checked={preferences.fitness_metric_units !== false}
        onChange={(on) => void updatePreferences({ fitness_metric_units: on })}
      />
      <div className="p-4">
        <Select
          label={t('fitnessSettings.session.weight')}
          hint={t('fitnessSettings.session.weightDesc')}
          value={preferences.weight_log_interval_days ?? DEFAULT_WEIGHT_INTERVAL}
          onChange={(days) => void updatePreferences({ weight_log_interval_days: days })}
          options={WEIGHT_INTERVALS.map((value) => ({
            value,
            label: t(`fitnessPage.weight.every${value}`),
          }))}
        />
      </div>
      <div className="p-4">
        <Select
          label={t('fitnessSettings.session.formula')}
          hint={t('fitnessSettings.session.formulaDesc')}
          value={formula}
          onChange={chooseFormula}
          options={(Object.keys(FORMULAS) as Formula[]).map((value) => ({
            value,
            label: value === 'epley' ? t('fitnessSettings.session.epley') : FORMULAS[value],
          }))}
        />
      </div>
    </SettingsCard>
  );
}
