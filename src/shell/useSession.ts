import type { AuthChangeEvent, Session } from '@supabase/supabase-js';
import { useEffect, useState } from 'react';
import { useAcademicRealtimeStore } from '@/core/academicFeed';
import { bindCacheTo, emptyCache } from '@/core/data';
import { db } from '@/core/database';
import { readLocalJson, removeLocal } from '@/core/localValues';
import { showToast } from '@/core/notices/toast';
import { usePreferencesStore } from '@/core/preferences';
import { getCurrentUserId, NOBODY, SESSION_KEY } from '@/core/session';
import { loadTexts, storedLanguage, translate } from '@/core/texts';
import { unlessHeld } from './sessionHold';

declare global {
  /** Set just before a sign-out that the user asked for. */
  var __manualSignout: boolean | undefined;
}

const leftBySignOut = ['active_workout_session', 'exercise_cache_v3', 'exercise_filters_cache_v3'];

/** The session on the device: the pages needn't wait until the service has confirmed it. */
const storedSession = () =>
  getCurrentUserId() === NOBODY ? null : (readLocalJson(SESSION_KEY) as Session);

async function tellSignOut() {
  const asked = globalThis.__manualSignout === true;
  globalThis.__manualSignout = false;
  await loadTexts(storedLanguage(), asked ? 'auth' : 'settings');
  showToast(
    asked
      ? {
          message: translate('auth.login.signedOut') || 'Sesión cerrada correctamente',
          icon: 'check_circle',
          type: 'success',
          duration: 4000,
        }
      : {
          message:
            translate('settings.sessionRevoked') || 'Tu sesión fue cerrada en otro dispositivo',
          icon: 'lock',
          type: 'warning',
          duration: 5000,
        },
  );
}

/**
 * What begins and ends with a user. Nothing here is awaited: the service's client waits for its
 * listeners. A sign-in is told again whenever the page comes to the front.
 */
function follow(event: AuthChangeEvent, session: Session | null) {
  if (event === 'SIGNED_OUT') {
    void emptyCache(NOBODY);
    leftBySignOut.forEach(removeLocal);
    void tellSignOut();
  } else void bindCacheTo(session?.user.id ?? NOBODY);

  void usePreferencesStore.getState().fetchPreferences(session?.user.id);
  const academic = useAcademicRealtimeStore.getState();
  if (!session) academic.unsubscribe();
  else if (!academic.realtimeSubscription) academic.subscribeToChanges();
}

/** The signed-in user's session, kept current; `checked` once it is known whether there is one. */
export function useSession() {
  const [session, setSession] = useState(storedSession);
  const [checked, setChecked] = useState(session !== null);

  useEffect(() => {
    const { fetchPreferences } = usePreferencesStore.getState();
    const start = (found: Session | null) => {
      setSession(found);
      setChecked(true);
      void fetchPreferences(found?.user.id);
    };

    const stored = storedSession();
    if (stored) void fetchPreferences(stored.user.id);
    db.auth
      .getSession()
      .then(({ data }) => {
        // Without a connection an expired session can't be renewed, but it stays on the device.
        const found = data.session ?? storedSession();
        if (found?.user.id === stored?.user.id && found) setSession(found);
        else start(found);
      })
      .catch(() => start(storedSession()));

    const { data } = db.auth.onAuthStateChange((event, next) => {
      if (event === 'INITIAL_SESSION' || event === 'TOKEN_REFRESHED') return;
      unlessHeld(() => {
        setSession(next);
        follow(event, next);
      });
    });
    return () => {
      data.subscription.unsubscribe();
      useAcademicRealtimeStore.getState().unsubscribe();
    };
  }, []);

  return { session, checked };
}
