/*
 * Lays out the project settings in two columns, with view and categories in the first and
 * reminders, focus and purge in the second. It holds no state and hands the sections no props, so
 * each section gets its own data.
 */
import { useTranslation } from '@/core/texts';
import { SettingsColumn, SettingsPage } from '@/ui/SettingsPage';
import { CategoriesSection } from './settings/CategoriesSection';
import { FocusSection, RemindersSection, ViewSection } from './settings/PreferenceSections';
import { PurgeSection } from './settings/PurgeSection';

export default function ProjectSettings() {
  const { t } = useTranslation();
  return (
    <SettingsPage title={t('projectSettings.title')} subtitle={t('projectSettings.subtitle')}>
      <SettingsColumn>
        <ViewSection />
        <CategoriesSection />
      </SettingsColumn>
      <SettingsColumn>
        <RemindersSection />
        <FocusSection />
        <PurgeSection />
      </SettingsColumn>
    </SettingsPage>
  );
}
