import { lazy, useState } from 'react';
import { showToast } from '@/core/notices/toast';
import { translate } from '@/core/texts';

/**
 * Opens something whose code is fetched only now. Without a connection it says so, where a lazy
 * component alone would take the whole page away.
 */
export async function openLate(load: () => Promise<unknown>, open: () => void) {
  try {
    await load();
  } catch (error) {
    console.warn('A part of the page could not be loaded:', error);
    showToast({ message: translate('common.loadError'), icon: 'cloud_off' });
    return;
  }
  open();
}

/** A dialog that is fetched when it is first opened, and stays mounted from then on. */
export function useLazyDialog(load: () => Promise<unknown>) {
  const [state, setState] = useState<'unused' | 'open' | 'closed'>('unused');
  return {
    isMounted: state !== 'unused',
    open: () => void openLate(load, () => setState('open')),
    dialog: { isOpen: state === 'open', onClose: () => setState('closed') },
  };
}

export const loadDrawer = () => import('./NotificationsDrawer');
export const loadInvitations = () => import('./InvitationsModal');
export const loadConfirmation = () => import('../ConfirmationModal');

export const NotificationsDrawer = lazy(async () => ({
  default: (await loadDrawer()).NotificationsDrawer,
}));
export const InvitationsModal = lazy(async () => ({
  default: (await loadInvitations()).InvitationsModal,
}));
export const ConfirmationModal = lazy(async () => ({
  default: (await loadConfirmation()).ConfirmationModal,
}));
