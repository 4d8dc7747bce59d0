/*
 * Lays out the settings page from its sections, between a header and the bottom navigation. The
 * two groups stand side by side on large screens and one below the other on smaller ones, with the
 * profile group first. Each section reads its own data, so nothing is passed down.
 */
import { useTranslation } from '@/core/texts';
import { AccountButtons } from '@/ui/chrome/AccountButtons';
import { BottomNav } from '@/ui/chrome/BottomNav';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { InfoSection } from './InfoSection';
import { ModulesSection } from './ModulesSection';
import { PreferencesSection } from './PreferencesSection';
import { ProfileCard } from './ProfileCard';
import { SecuritySection } from './SecuritySection';

export default function Settings() {
  const { t } = useTranslation();
  return (
    <>
      <SettingsHeader title={t('settings.title')} />
      <main className="page-column grid items-start gap-6 py-5 lg:grid-cols-2">
        <div className="flex min-w-0 flex-col gap-6">
          <ProfileCard />
          <PreferencesSection />
          <ModulesSection />
        </div>
        <div className="flex min-w-0 flex-col gap-6">
          <SecuritySection />
          <InfoSection />
          <AccountButtons />
        </div>
      </main>
      <BottomNav />
    </>
  );
}
