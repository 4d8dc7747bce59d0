/*
 * Lets the user choose the self-care reminders and the time of the journal one. The switches and
 * the time field read the shared preferences store and write through choose, which shows its toast
 * without waiting for the server. A reminder counts as on unless its preference is exactly false,
 * so one that was never set shows as on. The time field is there only while the journal reminder
 * is on.
 */
import { useState } from 'react';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { StoredOnly } from '@/ui/StoredOnly';
import { Toggle } from '@/ui/Toggle';
import { choose } from './choose';

/**
 * The name completes the text keys, as in waterDesc or journalSwitch, and the key is the
 * preference that the switch writes, so a new entry needs its texts as well as its preference.
 */
const REMINDERS = [
  { name: 'water', key: 'selfcare_notif_water', icon: 'notifications_active' },
  { name: 'journal', key: 'selfcare_notif_journal', icon: 'auto_stories' },
] as const;

export function RemindersSection() {
  const { t } = useTranslation();
  const preferences = usePreferencesStore((store) => store.preferences);
  // The field is empty while a time is half typed, and must not jump to the default then.
  const [typedTime, setTypedTime] = useState<string>();

  // From the first change on, the typed value wins over the stored one, even when it is empty,
  // since ?? gives way only to null and undefined.
  const changeTime = (time: string) => {
    setTypedTime(time);
    choose(
      { selfcare_journal_notif_time: time },
      { message: t('selfcareSettings.reminders.timeSaved', { time }), icon: 'schedule' },
    );
  };

  return (
    <SettingsCard title={t('selfcareSettings.reminders.title')}>
      <div className="px-4 py-3">
        <StoredOnly />
      </div>
      {REMINDERS.map(({ name, key, icon }) => (
        <SettingsRow
          key={name}
          icon={icon}
          title={t(`selfcareSettings.reminders.${name}`)}
          description={t(`selfcareSettings.reminders.${name}Desc`)}
        >
          <Toggle
            ariaLabel={t(`selfcareSettings.reminders.${name}Switch`)}
            checked={preferences[key] !== false}
            onChange={(isOn) =>
              choose(
                { [key]: isOn },
                { message: t(`selfcareSettings.reminders.${name}${isOn ? 'On' : 'Off'}`), icon },
              )
            }
          />
        </SettingsRow>
      ))}
      {preferences.selfcare_notif_journal !== false && (
        <label className="flex flex-wrap items-center justify-between gap-3 px-4 py-3 font-medium">
          {t('selfcareSettings.reminders.time')}
          <input
            type="time"
            value={typedTime ?? (preferences.selfcare_journal_notif_time || '21:00')}
            onChange={({ target }) => changeTime(target.value)}
            className="control-field w-auto"
          />
        </label>
      )}
    </SettingsCard>
  );
}
