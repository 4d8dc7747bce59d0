import { useTranslation } from '@/core/texts';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { CategoriesSection } from './settings/CategoriesSection';
import { FocusSection, RemindersSection, ViewSection } from './settings/PreferenceSections';
import { PurgeSection } from './settings/PurgeSection';

export default function ProjectSettings() {
  const { t } = useTranslation();
  return (
    <>
      <SettingsHeader title={t('projectSettings.title')} subtitle={t('projectSettings.subtitle')} />
      <main className="page-column grid grid-cols-1 items-start gap-6 py-6 lg:grid-cols-2">
        <div className="min-w-0 space-y-6">
          <ViewSection />
          <CategoriesSection />
        </div>
        <div className="min-w-0 space-y-6">
          <RemindersSection />
          <FocusSection />
          <PurgeSection />
        </div>
      </main>
    </>
  );
}
