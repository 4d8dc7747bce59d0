/*
 * Puts off loading dialogs until they are needed and tracks whether each has been used. A caller
 * passes one of the loaders to useLazyDialog and renders the matching lazy component while
 * isMounted is true, so both go through the same import.
 */
import { lazy, useState } from 'react';
import { openLazily } from '../openLazily';

/** A dialog that is fetched when it is first opened, and stays mounted from then on. */
export function useLazyDialog(load: () => Promise<unknown>) {
  const [state, setState] = useState<'unused' | 'open' | 'closed'>('unused');
  return {
    isMounted: state !== 'unused',
    open: () => void openLazily(load, () => setState('open')),
    dialog: { isOpen: state === 'open', onClose: () => setState('closed') },
  };
}

export const loadDrawer = () => import('./NotificationsDrawer');
export const loadInvitations = () => import('./InvitationsModal');
export const loadConfirmation = () => import('../ConfirmationModal');

/**
 * React's lazy expects a module with a default export, so the named component is wrapped in one.
 */
export const NotificationsDrawer = lazy(async () => ({
  default: (await loadDrawer()).NotificationsDrawer,
}));
export const InvitationsModal = lazy(async () => ({
  default: (await loadInvitations()).InvitationsModal,
}));
export const ConfirmationModal = lazy(async () => ({
  default: (await loadConfirmation()).ConfirmationModal,
}));
