import { useTranslation } from '@/core/texts';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { BookSection } from './settings/BookSection';
import { DietarySection, GeneralSection, RemindersSection } from './settings/PreferenceSections';
import { PublicationsSection } from './settings/PublicationsSection';

export default function RecipesSettings() {
  const { t } = useTranslation();
  return (
    <>
      <SettingsHeader title={t('recipesSettings.title')} subtitle={t('recipesSettings.subtitle')} />
      <main className="page-column grid grid-cols-1 items-start gap-6 py-6 lg:grid-cols-2">
        <div className="min-w-0 space-y-6">
          <GeneralSection />
          <RemindersSection />
        </div>
        <div className="min-w-0 space-y-6">
          <DietarySection />
          <PublicationsSection />
          <BookSection />
        </div>
      </main>
    </>
  );
}
