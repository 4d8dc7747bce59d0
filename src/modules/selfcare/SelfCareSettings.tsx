import { useTranslation } from '@/core/texts';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { CycleSection } from './settings/CycleSection';
import { GoalsSection } from './settings/GoalsSection';
import { HistorySection } from './settings/HistorySection';
import { RemindersSection } from './settings/RemindersSection';

export default function SelfCareSettings() {
  const { t } = useTranslation();
  return (
    <>
      <SettingsHeader
        title={t('selfcareSettings.title')}
        subtitle={t('selfcareSettings.subtitle')}
      />
      <main className="page-column grid grid-cols-1 items-start gap-6 py-6 lg:grid-cols-2">
        <GoalsSection />
        <div className="min-w-0 space-y-6">
          <RemindersSection />
          <CycleSection />
          <HistorySection />
        </div>
      </main>
    </>
  );
}
