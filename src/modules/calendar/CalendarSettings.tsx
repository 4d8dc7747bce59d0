import { useTranslation } from '@/core/texts';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { CalendarsSection } from './settings/CalendarsSection';
import { CycleSection } from './settings/CycleSection';
import { DisplaySection } from './settings/DisplaySection';

export default function CalendarSettings() {
  const { t } = useTranslation();
  return (
    <>
      <SettingsHeader
        title={t('calendarSettings.title')}
        subtitle={t('calendarSettings.subtitle')}
      />
      <main className="page-column grid grid-cols-1 items-start gap-6 py-6 lg:grid-cols-2">
        <div className="space-y-6">
          <DisplaySection />
          <CycleSection />
        </div>
        <CalendarsSection />
      </main>
    </>
  );
}
