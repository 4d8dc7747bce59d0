/*
 * Groups the display and cycle sections in one column and leaves the calendars section outside it;
 * none of them gets props, so each section finds its own data.
 */
import { useTranslation } from '@/core/texts';
import { SettingsColumn, SettingsPage } from '@/ui/SettingsPage';
import { CalendarsSection } from './settings/CalendarsSection';
import { CycleSection } from './settings/CycleSection';
import { DisplaySection } from './settings/DisplaySection';

export default function CalendarSettings() {
  const { t } = useTranslation();
  return (
    <SettingsPage title={t('calendarSettings.title')} subtitle={t('calendarSettings.subtitle')}>
      <SettingsColumn>
        <DisplaySection />
        <CycleSection />
      </SettingsColumn>
      <CalendarsSection />
    </SettingsPage>
  );
}
