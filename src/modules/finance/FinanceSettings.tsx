import { useTranslation } from '@/core/texts';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { BackupSection } from './settings/BackupSection';
import { CategoriesSection } from './settings/CategoriesSection';
import { GeneralSection } from './settings/GeneralSection';
import { RecurringSection } from './settings/RecurringSection';
import { ResetSection } from './settings/ResetSection';

export default function FinanceSettings() {
  const { t } = useTranslation();
  return (
    <>
      <SettingsHeader title={t('financeSettings.title')} subtitle={t('financeSettings.subtitle')} />
      <main className="page-column grid grid-cols-1 items-start gap-6 py-6 lg:grid-cols-2">
        <div className="min-w-0 space-y-6">
          <GeneralSection />
          <CategoriesSection />
        </div>
        <div className="min-w-0 space-y-6">
          <RecurringSection />
          <BackupSection />
          <ResetSection />
        </div>
      </main>
    </>
  );
}
