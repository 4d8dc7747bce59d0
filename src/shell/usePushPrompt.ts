/*
 * Decides when to ask the user about push notifications and carries out the answer. Each change of
 * page or user checks the stored choice, this session's dismissal and the system's permission, and
 * only an open matter brings up the question. Accepting goes through the system's own permission
 * and starts the push service, while putting it off or waiting too long silences the prompt for
 * the session. Local storage holds the lasting choice and session storage the postponement.
 */
import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { readLocal, writeLocal } from '@/core/device/localValues';
import { isAndroidApp, isWebBrowser } from '@/core/platform';
import { phoneShell } from '@/core/platform/shells';
import { usePreferencesStore } from '@/core/preferences';
import { PUSH_ENABLED_KEY, pushService } from '@/core/push';
import { isPushAvailable } from '@/core/push/available';
import { loadTexts, storedLanguage } from '@/core/texts';

/**
 * Lives in session storage, so a postponed question may return in a later session.
 */
const DISMISSED_KEY = 'push_prompt_dismissed_session';
const PATIENCE_MS = 12_000;

type View = 'hidden' | 'question' | 'blocked';

/**
 * Stores the choice first, so that listeners to the event already read the new value.
 */
function decide(enabled: boolean) {
  writeLocal(PUSH_ENABLED_KEY, String(enabled));
  window.dispatchEvent(new Event('push-permission-changed'));
}

const permission = async () =>
  isAndroidApp() ? phoneShell().pushPermission() : Notification.permission;

/** Whether to ask the user. If the system has the answer already, it is stored without a question. */
async function isUndecided(): Promise<boolean> {
  const stored = readLocal(PUSH_ENABLED_KEY);
  // A stored `false` settles the matter only in a browser. Elsewhere the system's permission is
  // still looked up, as it may have been granted since.
  if (!isPushAvailable() || stored === 'true' || (stored && isWebBrowser())) return false;
  if (sessionStorage.getItem(DISMISSED_KEY) === 'true') return false;
  const given = await permission();
  if (given === 'granted') decide(true);
  else if (given === 'denied' && isWebBrowser()) decide(false);
  else {
    // The texts must be there before the view changes, or the question would appear without them.
    await loadTexts(storedLanguage(), 'notificationsSettings');
    return true;
  }
  return false;
}

async function askPhone(): Promise<boolean> {
  const given = await phoneShell().pushPermission();
  // The system's dialog opens only from `prompt`. With any other state, that state is the answer.
  return (given === 'prompt' ? await phoneShell().askForPush() : given) === 'granted';
}

/** Asks the system for its permission. Returns what the prompt shows afterwards. */
async function allow(): Promise<View> {
  const isWeb = isWebBrowser();
  // Three ways: Android asks through its shell, a browser through the Notification API, and the
  // desktop counts as granted without asking.
  const granted = isAndroidApp()
    ? await askPhone()
    : !isWeb || (await Notification.requestPermission()) === 'granted';
  if (granted) {
    decide(true);
    await pushService.init(false);
  } else if (isWeb) {
    decide(false);
    // A browser's refusal is stored for good and shown to the user. On the phone it only silences
    // the prompt for this session.
    return 'blocked';
  } else sessionStorage.setItem(DISMISSED_KEY, 'true');
  return 'hidden';
}

export function usePushPrompt(userId: string | undefined) {
  const [view, setView] = useState<View>('hidden');
  const [isAsking, setIsAsking] = useState(false);
  const { pathname } = useLocation();
  const isReady = usePreferencesStore(
    ({ preferences }) => preferences.hasCompletedOnboarding === true,
  );
  const mayAsk = userId !== undefined && isReady && pathname !== '/onboarding';

  // biome-ignore lint/correctness/useExhaustiveDependencies: each page is a new occasion
  useEffect(() => {
    // While the system's dialog is open, a change of page must not touch the view, which `accept`
    // sets at the end.
    if (isAsking) return undefined;
    // Set by the cleanup, so an answer that arrives after the page has changed is dropped.
    let isOver = false;
    const show = (undecided: boolean) => !isOver && setView(undecided ? 'question' : 'hidden');
    // If the check itself fails, the user isn't asked.
    if (mayAsk) isUndecided().then(show, () => show(false));
    else show(false);
    return () => {
      isOver = true;
    };
  }, [mayAsk, userId, pathname]);

  const later = () => {
    sessionStorage.setItem(DISMISSED_KEY, 'true');
    setView('hidden');
  };

  useEffect(() => {
    // Accepting stops the countdown, so the system's dialog may stay open longer than 12 seconds.
    if (view !== 'question' || isAsking) return undefined;
    const timer = setTimeout(() => {
      sessionStorage.setItem(DISMISSED_KEY, 'true');
      setView('hidden');
    }, PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [view, isAsking]);

  const accept = async () => {
    setIsAsking(true);
    try {
      setView(await allow());
    } catch (error) {
      console.error('Failed to init push after prompt:', error);
      // `allow` stores the consent before it starts the service, so a failed start hides the
      // prompt but keeps the choice.
      setView('hidden');
    } finally {
      setIsAsking(false);
    }
  };

  // `close` stores nothing, unlike `later`: when the view is `blocked`, the refusal has been
  // stored already.
  return { view, isAsking, accept, later, close: () => setView('hidden') };
}
