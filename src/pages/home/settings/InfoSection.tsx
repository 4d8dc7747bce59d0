/*
 * Offers the help page, the application info page and a way to clear the cached files. Clearing
 * takes one of two paths: an active service worker is asked to do it and answers over a message
 * channel, and without one the page deletes the caches itself. Either path ends in the same toast,
 * or in a failure notice when it throws.
 */
import { useNavigate } from 'react-router';
import { showFailure } from '@/core/notices/failure';
import { showToast } from '@/core/notices/toast';
import { CLEAR_CACHES } from '@/core/offline/workerProtocol';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { useRunOnce } from '@/ui/useRunOnce';

/** The worker fetches the application's own files again: without a connection nothing starts without them. */
async function clearCaches() {
  const worker = (await navigator.serviceWorker?.getRegistration())?.active;
  if (!worker) {
    // Where the browser offers no cache storage the list is empty and nothing is deleted.
    const names = (await globalThis.caches?.keys()) ?? [];
    await Promise.all(names.map((name) => caches.delete(name)));
    return;
  }
  // One port travels to the worker and the other stays here, so the reply belongs to this request
  // alone.
  const { port1, port2 } = new MessageChannel();
  worker.postMessage(CLEAR_CACHES, [port2]);
  const error = await new Promise((resolve) => {
    // Assigning onmessage also starts the port; with addEventListener it would need a call to
    // start().
    port1.onmessage = ({ data }) => resolve(data);
  });
  // An empty answer means success; anything truthy is the worker's error.
  if (error) throw error;
}

export function InfoSection() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { run, isRunning } = useRunOnce((error) => showFailure(t('settings.cache.error'), error));
  const clear = async () => {
    await clearCaches();
    showToast({ message: t('settings.cache.done'), icon: 'cleaning_services' });
  };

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
        description={t(isRunning ? 'common.loading' : 'settings.cache.description')}
        onPress={() => void run(clear)}
      >
        <Icon name="refresh" size={22} className="text-on-surface-variant" />
      </SettingsRow>
    </SettingsCard>
  );
}
