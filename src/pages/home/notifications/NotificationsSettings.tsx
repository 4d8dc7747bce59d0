/*
 * The settings page for notifications, with one switch for push and one for each topic. The push
 * switch has its own hook, while the topics are stored as notif_ flags in the user's preferences.
 * Turning push off here doesn't change the topic flags, so the choices per topic remain.
 */
import { showToast } from '@/core/notices/toast';
import { usePreferencesStore } from '@/core/preferences';
import { isPushAvailable } from '@/core/push/available';
import { useTranslation } from '@/core/texts';
import { SettingsCard } from '@/ui/SettingsCard';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { SettingsSwitch } from '@/ui/SettingsSwitch';
import { StoredOnly } from '@/ui/StoredOnly';
import { usePushSwitch } from './usePushSwitch';

/**
 * Declaration merging adds these flags to the preferences type owned by another module. They are
 * optional because a user who never touched a switch may have no value stored.
 */
declare module '@/core/preferences/document' {
  interface UserPreferences {
    notif_finance?: boolean;
    notif_support?: boolean;
    notif_fitness?: boolean;
    notif_recipes?: boolean;
    notif_projects?: boolean;
  }
}

/**
 * Each id is part of the preference key and of the translation keys for title and description. A
 * new topic needs all of them, and its notif_ flag must be declared in UserPreferences.
 */
const TOPICS = [
  { id: 'finance', icon: 'payments' },
  { id: 'calendar', icon: 'calendar_today' },
  { id: 'academic', icon: 'school' },
  { id: 'support', icon: 'support_agent' },
  { id: 'fitness', icon: 'fitness_center' },
  { id: 'recipes', icon: 'restaurant' },
  { id: 'projects', icon: 'folder_managed' },
] as const;

export default function NotificationsSettings() {
  const { t } = useTranslation();
  const [isPushOn, togglePush] = usePushSwitch();
  const { preferences, updatePreferences } = usePreferencesStore();

  const switchTopic = (id: (typeof TOPICS)[number]['id'], isOn: boolean) => {
    // The key is computed, so switching finance off sends { notif_finance: false } and leaves the
    // other topics out of the update. The toast follows at once, without waiting for the update to
    // finish.
    void updatePreferences({ [`notif_${id}`]: isOn });
    showToast({
      message: t(isOn ? 'notificationsSettings.moduleOn' : 'notificationsSettings.moduleOff'),
      icon: isOn ? 'notifications_active' : 'notifications_off',
    });
  };

  // A topic's switch is off only when its flag is exactly false; a flag that was never stored
  // shows as on.
  return (
    <>
      <SettingsHeader title={t('settings.notificationsCenter')} />
      <main className="page-column grid grid-cols-1 items-start gap-6 py-5 lg:grid-cols-[7fr_5fr]">
        <div className="lg:order-last lg:pt-7">
          <SettingsCard>
            <SettingsSwitch
              icon="notifications_active"
              title={t('notificationsSettings.allowPush')}
              description={t('notificationsSettings.allowPushDesc')}
              checked={isPushOn}
              onChange={togglePush}
            />
          </SettingsCard>
          {!isPushAvailable() && (
            <p className="mt-2 px-1 text-sm text-on-surface-variant">
              {t('notificationsSettings.pushUnavailable')}
            </p>
          )}
        </div>
        <SettingsCard title={t('notificationsSettings.appModules')}>
          <div className="px-4 py-3">
            <StoredOnly />
          </div>
          {TOPICS.map(({ id, icon }) => (
            <SettingsSwitch
              key={id}
              icon={icon}
              title={t(`notificationsSettings.modules.${id}.title`)}
              description={t(`notificationsSettings.modules.${id}.description`)}
              checked={preferences[`notif_${id}`] !== false}
              onChange={(isOn) => switchTopic(id, isOn)}
            />
          ))}
        </SettingsCard>
      </main>
    </>
  );
}
