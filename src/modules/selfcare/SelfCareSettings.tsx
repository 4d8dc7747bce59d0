/*
 * Lays out the self-care settings, with the goals on their own and the other sections sharing a
 * column. It keeps no state and hands the sections nothing, so each has to get its own data.
 */
import { useTranslation } from '@/core/texts';
import { SettingsColumn, SettingsPage } from '@/ui/SettingsPage';
import { CycleSection } from './settings/CycleSection';
import { GoalsSection } from './settings/GoalsSection';
import { HistorySection } from './settings/HistorySection';
import { RemindersSection } from './settings/RemindersSection';

export default function SelfCareSettings() {
  const { t } = useTranslation();
  return (
    <SettingsPage title={t('selfcareSettings.title')} subtitle={t('selfcareSettings.subtitle')}>
      <GoalsSection />
      <SettingsColumn>
        <RemindersSection />
        <CycleSection />
        <HistorySection />
      </SettingsColumn>
    </SettingsPage>
  );
}
