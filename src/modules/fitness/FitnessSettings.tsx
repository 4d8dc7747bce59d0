import { useTranslation } from '@/core/texts';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { BodySection } from './settings/BodySection';
import { RoutineSection } from './settings/RoutineSection';
import { SessionSection } from './settings/SessionSection';

export default function FitnessSettings() {
  const { t } = useTranslation();
  return (
    <>
      <SettingsHeader title={t('fitnessSettings.title')} subtitle={t('fitnessSettings.subtitle')} />
      <main className="page-column grid grid-cols-1 items-start gap-6 py-6 *:min-w-0 lg:grid-cols-2 lg:grid-rows-[auto_1fr]">
        <BodySection />
        <div className="lg:row-span-2">
          <SessionSection />
        </div>
        <RoutineSection />
      </main>
    </>
  );
}
