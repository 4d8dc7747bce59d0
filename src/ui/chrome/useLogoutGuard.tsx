/*
 * Puts a question between signing out and writes that are still unsent. confirmLogout runs the
 * action at once when nothing is pending; otherwise it holds the action in state, which makes the
 * modal appear. Confirming clears the queue and runs the action, closing drops it. The caller has
 * to render the returned modal, or a held action never goes on.
 */
import { useState } from 'react';
import { clearQueue, useOfflineStore } from '@/core/offline';
import { useTranslation } from '@/core/texts';
import { lazySheet } from '../lazySheet';

const ConfirmationModal = lazySheet(
  async () => (await import('../ConfirmationModal')).ConfirmationModal,
);

type Action = () => unknown;

/** Nobody signs out unawares while writes still wait for the connection: signing out discards them. */
export function useLogoutGuard() {
  const { t } = useTranslation();
  const pending = useOfflineStore((store) => store.pending);
  const pendingApart = useOfflineStore((store) => store.pendingApart);
  // The action is wrapped in an object because React would take a bare function for an updater and
  // call it.
  const [waiting, setWaiting] = useState<{ action: Action }>();

  const confirmLogout = (action: Action) => {
    if (pending + pendingApart > 0) setWaiting({ action });
    else action();
  };
  const goOn = async () => {
    setWaiting(undefined);
    // A queue that can't be cleared must not keep the user from signing out, so the error is
    // dropped.
    await clearQueue().catch(() => {});
    // Still the action of the render in which the user confirmed; clearing the state above doesn't
    // change this variable.
    waiting?.action();
  };

  const message = () => {
    // With nothing in `pending`, a message about its number would say 0, so writes counted in
    // `pendingApart` alone have a text of their own.
    if (pending === 0 && pendingApart > 0) return t('settings.logoutKeptMessage');
    return pending === 1
      ? t('settings.logoutPendingMessageOne')
      : t('settings.logoutPendingMessage', { n: pending });
  };

  const modal = waiting && (
    <ConfirmationModal
      isOpen
      onClose={() => setWaiting(undefined)}
      onConfirm={goOn}
      icon="cloud_off"
      title={t('settings.logoutPendingTitle')}
      message={message()}
      confirmText={t('settings.logoutPendingConfirm')}
      confirmColorClass="bg-error text-on-error"
    />
  );

  return { pending, confirmLogout, modal };
}
