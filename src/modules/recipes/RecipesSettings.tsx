/*
 * Lays out the recipe settings in two columns, with general settings and reminders in the first,
 * and dietary settings, publications and the book in the second. The sections get no props, so
 * this page only decides their grouping and order.
 */
import { useTranslation } from '@/core/texts';
import { SettingsColumn, SettingsPage } from '@/ui/SettingsPage';
import { BookSection } from './settings/BookSection';
import { DietarySection, GeneralSection, RemindersSection } from './settings/PreferenceSections';
import { PublicationsSection } from './settings/PublicationsSection';

export default function RecipesSettings() {
  const { t } = useTranslation();
  return (
    <SettingsPage title={t('recipesSettings.title')} subtitle={t('recipesSettings.subtitle')}>
      <SettingsColumn>
        <GeneralSection />
        <RemindersSection />
      </SettingsColumn>
      <SettingsColumn>
        <DietarySection />
        <PublicationsSection />
        <BookSection />
      </SettingsColumn>
    </SettingsPage>
  );
}
