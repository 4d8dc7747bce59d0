import type { Session } from '@supabase/supabase-js';
import { useEffect, useState } from 'react';
import { getCurrentUserId, hasJustSignedOut, NOBODY, SESSION_KEY } from '@/core/auth/session';
import { bindCacheTo } from '@/core/data';
import { useAcademicRealtimeStore } from '@/core/data/academicFeed';
import { db } from '@/core/data/database';
import { readLocalJson, removeLocal } from '@/core/device/localValues';
import { showToast } from '@/core/notices/toast';
import { usePreferencesStore } from '@/core/preferences';
import { translate } from '@/core/texts';
import { unlessHeld } from './sessionHold';

declare global {
  /** Set before a sign-out that the user asked for. Its caller loads the page again, which then confirms it. */
  var __manualSignout: boolean | undefined;
}

const removedAtSignOut = ['exercise_cache_v3', 'exercise_filters_cache_v3'];

/** The session on the device: the pages needn't wait until the service has confirmed it. */
const storedSession = () =>
  getCurrentUserId() === NOBODY ? null : (readLocalJson(SESSION_KEY) as Session);

function tellRevocation() {
  const message = translate('common.sessionRevoked');
  showToast({ message, icon: 'lock', type: 'warning', duration: 5000 });
}

/**
 * Starts and ends what depends on the signed-in user. Nothing here is awaited, because the sign-in client waits for
 * its listeners. That client reports the same sign-in again whenever the page comes to the front.
 */
function follow(session: Session | null) {
  openDataOf(session);
  const academic = useAcademicRealtimeStore.getState();
  if (!session) academic.unsubscribe();
  else if (!academic.realtimeSubscription) academic.subscribeToChanges();
}

function openDataOf(session: Session | null) {
  void bindCacheTo(session?.user.id ?? NOBODY);
  void usePreferencesStore.getState().fetchPreferences(session?.user.id);
}

/** The signed-in user's session, kept current; `checked` once it is known whether there is one. */
export function useSession() {
  const [session, setSession] = useState(storedSession);
  const [checked, setChecked] = useState(session !== null);

  useEffect(() => {
    const stored = storedSession();
    if (stored) openDataOf(stored);
    const settle = (found: Session | null) => {
      setSession(found);
      setChecked(true);
      if (!found || found.user.id !== stored?.user.id) openDataOf(found);
    };
    db.auth
      .getSession()
      // Without a connection an expired session can't be renewed, but it stays on the device.
      .then(({ data }) => settle(data.session ?? storedSession()))
      .catch(() => settle(storedSession()));

    const change = (next: Session | null) => {
      setSession(next);
      follow(next);
    };
    const { data } = db.auth.onAuthStateChange((event, next) => {
      if (event === 'INITIAL_SESSION' || event === 'TOKEN_REFRESHED') return;
      unlessHeld(() => {
        if (event === 'SIGNED_OUT') {
          removedAtSignOut.forEach(removeLocal);
          if (globalThis.__manualSignout) return;
          if (!hasJustSignedOut()) tellRevocation();
        }
        change(next);
      });
    });

    // Another tab may sign out by only removing the session from the device, which the client doesn't report.
    const leave = ({ key, newValue }: StorageEvent) => {
      if (key === SESSION_KEY && newValue === null) unlessHeld(() => change(null));
    };
    window.addEventListener('storage', leave);
    return () => {
      window.removeEventListener('storage', leave);
      data.subscription.unsubscribe();
      useAcademicRealtimeStore.getState().unsubscribe();
    };
  }, []);

  return { session, checked };
}
