import { useTranslation } from '@/core/texts';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { useLiveStudies } from './data/studies';
import { BackupSection } from './settings/BackupSection';
import { PreferencesSection } from './settings/PreferencesSection';
import { SemestersSection } from './settings/SemestersSection';

export default function AcademicSettings() {
  const { t } = useTranslation();
  useLiveStudies();
  return (
    <>
      <SettingsHeader
        title={t('academicSettings.title')}
        subtitle={t('academicSettings.subtitle')}
      />
      <main className="page-column grid grid-cols-1 items-start gap-6 py-6 lg:grid-cols-[7fr_5fr]">
        <div className="min-w-0 space-y-6">
          <SemestersSection />
        </div>
        <div className="min-w-0 space-y-6">
          <PreferencesSection />
          <BackupSection />
        </div>
      </main>
    </>
  );
}
