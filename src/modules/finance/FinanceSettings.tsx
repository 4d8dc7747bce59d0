/*
 * Lays out the finance settings in two columns, everyday settings in the first, and recurring
 * rules, backup and reset in the second; it passes the sections no props, so each has to get its
 * data and save its changes by itself.
 */
import { useTranslation } from '@/core/texts';
import { SettingsColumn, SettingsPage } from '@/ui/SettingsPage';
import { BackupSection } from './settings/BackupSection';
import { CategoriesSection } from './settings/CategoriesSection';
import { GeneralSection } from './settings/GeneralSection';
import { RecurringSection } from './settings/RecurringSection';
import { ResetSection } from './settings/ResetSection';

export default function FinanceSettings() {
  const { t } = useTranslation();
  return (
    <SettingsPage title={t('financeSettings.title')} subtitle={t('financeSettings.subtitle')}>
      <SettingsColumn>
        <GeneralSection />
        <CategoriesSection />
      </SettingsColumn>
      <SettingsColumn>
        <RecurringSection />
        <BackupSection />
        <ResetSection />
      </SettingsColumn>
    </SettingsPage>
  );
}
