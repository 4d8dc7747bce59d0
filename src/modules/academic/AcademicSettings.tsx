/*
 * Lays out the academic settings in two columns, with the semesters in one and the preferences and
 * backup in the other. The sections get no props, so they share no state through this page.
 */
import { useTranslation } from '@/core/texts';
import { SettingsColumn, SettingsPage } from '@/ui/SettingsPage';
import { BackupSection } from './settings/BackupSection';
import { PreferencesSection } from './settings/PreferencesSection';
import { SemestersSection } from './settings/SemestersSection';

export default function AcademicSettings() {
  const { t } = useTranslation();
  return (
    <SettingsPage title={t('academicSettings.title')} subtitle={t('academicSettings.subtitle')}>
      <SettingsColumn>
        <SemestersSection />
      </SettingsColumn>
      <SettingsColumn>
        <PreferencesSection />
        <BackupSection />
      </SettingsColumn>
    </SettingsPage>
  );
}
