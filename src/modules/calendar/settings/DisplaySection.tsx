/*
 * Shows two calendar preferences, the default view and the default notification, and stores a
 * change as soon as it is made. There is no save button, and the values shown are read back from
 * the preferences.
 */
import { useTranslation } from '@/core/texts';
import { Select } from '@/ui/Select';
import { SettingsCard } from '@/ui/SettingsCard';
import { StoredOnly } from '@/ui/StoredOnly';
import {
  updateCalendarPreferences,
  useCalendarPreferences,
  usePreferredView,
} from '../data/preferences';
import { ViewSwitcher } from '../page/ViewSwitcher';

/**
 * Kept as strings because they are both the stored values and the ends of the text keys. '0' is a
 * choice of its own, apart from 'none', which also stands in while nothing is stored.
 */
const NOTIFICATIONS = ['none', '0', '10', '30', '60'] as const;

export function DisplaySection() {
  const { t } = useTranslation();
  const [view, setView] = usePreferredView();
  const notification = useCalendarPreferences()?.default_notification ?? 'none';
  return (
    <SettingsCard title={t('calendarSettings.displayPreferences')}>
      <div className="space-y-4 p-4">
        <ViewSwitcher label={t('calendarSettings.defaultView')} value={view} onChange={setView} />
        <Select<string>
          label={t('calendarSettings.defaultNotification')}
          hint={<StoredOnly />}
          value={notification}
          onChange={(value) =>
            void updateCalendarPreferences(() => ({ default_notification: value }))
          }
          options={NOTIFICATIONS.map((value) => ({
            value,
            label: t(`calendarSettings.notify.${value}`),
          }))}
        />
      </div>
    </SettingsCard>
  );
}
