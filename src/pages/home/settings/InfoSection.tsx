import { useNavigate } from 'react-router';
import { showError, showToast } from '@/core/notices/toast';
import { APP_FILES_CACHE } from '@/core/offline/workerProtocol';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';

/** The application's own files stay: the worker fetches them only once, and offline nothing starts without them. */
async function clearCaches() {
  const names = (await globalThis.caches?.keys()) ?? [];
  await Promise.all(
    names.filter((name) => name !== APP_FILES_CACHE).map((name) => caches.delete(name)),
  );
}

export function InfoSection() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const clear = () =>
    clearCaches().then(
      () => showToast({ message: t('settings.cache.done'), icon: 'cleaning_services' }),
      () => showError(t('settings.cache.error')),
    );

  return (
    <SettingsCard title={t('infoHelp.title')}>
      <SettingsRow
        icon="help"
        title={t('infoHelp.helpCenter')}
        onPress={() => navigate('/settings/help')}
      />
      <SettingsRow
        icon="info"
        title={t('infoHelp.appInfo')}
        onPress={() => navigate('/settings/info')}
      />
      <SettingsRow
        icon="cleaning_services"
        title={t('settings.cache.title')}
        description={t('settings.cache.description')}
        onPress={clear}
      >
        <Icon name="refresh" size={22} className="text-on-surface-variant" />
      </SettingsRow>
    </SettingsCard>
  );
}
