/*
 * Puts the body, session and routine settings on one page.
 */
import { useTranslation } from '@/core/texts';
import { SettingsPage } from '@/ui/SettingsPage';
import { BodySection } from './settings/BodySection';
import { RoutineSection } from './settings/RoutineSection';
import { SessionSection } from './settings/SessionSection';

/**
 * On large screens the session section spans both grid rows, and the first row is only as high as
 * its content needs.
 */
export default function FitnessSettings() {
  const { t } = useTranslation();
  return (
    <SettingsPage
      title={t('fitnessSettings.title')}
      subtitle={t('fitnessSettings.subtitle')}
      className="lg:grid-rows-[auto_1fr]"
    >
      <BodySection />
      <div className="lg:row-span-2">
        <SessionSection />
      </div>
      <RoutineSection />
    </SettingsPage>
  );
}
