import type { Session } from '@supabase/supabase-js';
import { type ReactNode, useEffect, useState } from 'react';
import { restartAt } from '@/core/auth/accounts';
import { switchAccount } from '@/core/auth/signOut';
import { useOfflineStore } from '@/core/offline';
import { settlePreferences } from '@/core/preferences';
import { loadTexts, storedLanguage } from '@/core/texts';
import { checkSecondFactor } from '@/core/totp/secondFactor';
import {
  forgetVerified,
  rememberVerified,
  useIsVerified,
  wasVerified,
} from '@/core/totp/verifiedSession';
import { lazyPart } from '@/ui/lazyPart';
import { ConnectionScreen } from './ConnectionScreen';
import { KeepPage } from './KeepPage';
import { LoadingPage } from './LoadingPage';
import { noteFocus } from './PageTransition';

const ASK_AGAIN_MS = 12_000;
const PAINT_MS = 100;

/** Few accounts have a second factor, so the form comes only when it is asked for. */
export const TotpChallenge = lazyPart(async () => {
  const [{ TotpChallenge }] = await Promise.all([
    import('./TotpChallenge'),
    loadTexts(storedLanguage(), 'auth'),
  ]);
  return { default: TotpChallenge };
});

/**
 * Whether the session has passed its second factor. `presumed`: it had on this device before, so the
 * pages show while the server is asked. `unreachable`: it hadn't, and the server doesn't answer.
 */
type Standing = 'unknown' | 'unreachable' | 'presumed' | 'passed' | 'required';

function useSecondFactor(userId: string | undefined) {
  const [standing, setStanding] = useState<Standing>(() => {
    if (!userId) return 'passed';
    return wasVerified() ? 'presumed' : 'unknown';
  });
  const [tries, setTries] = useState(0);
  const online = useOfflineStore((store) => store.online);
  const isSettled = standing === 'passed' || standing === 'required';

  const isVerified = useIsVerified();
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of these two counts
  useEffect(() => {
    // The code was given in another tab.
    if (isVerified && standing === 'required') void admit();
    // The server has refused a request for want of the code, or another session has replaced this one.
    if (userId && !isVerified) setStanding((now) => (now === 'passed' ? 'presumed' : now));
  }, [userId, isVerified]);

  const admit = async () => {
    rememberVerified();
    // The server refused the preferences until now; with the defaults, the pages would show a first run.
    await settlePreferences();
    setStanding('passed');
  };

  // When this turns true, the effect below asks at once, without waiting for `ASK_AGAIN_MS` to pass.
  const hasLostTrust = standing === 'presumed' && !isVerified;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new session and the connection's return are reasons to ask
  useEffect(() => {
    if (isSettled) return undefined;
    let next: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    const ask = async () => {
      // The pages show already: let the browser paint them first.
      if (standing === 'presumed') await new Promise((resolve) => setTimeout(resolve, PAINT_MS));
      const state = await checkSecondFactor();
      if (isOver) return;
      if (state === 'offline' || (state === 'unclear' && wasVerified())) {
        setStanding(wasVerified() ? 'presumed' : 'unreachable');
        next = setTimeout(ask, ASK_AGAIN_MS);
        return;
      }
      if (state === 'passed') return admit();
      forgetVerified();
      setStanding('required');
    };
    void ask();
    return () => {
      isOver = true;
      clearTimeout(next);
    };
  }, [isSettled, hasLostTrust, online, tries]);

  const pass = async () => {
    if (location.pathname !== '/login') return admit();
    // Behind the gate is the sign-in page, which a user who has just signed in doesn't need.
    rememberVerified();
    return restartAt('/dashboard');
  };
  return { standing, online, pass, retry: () => setTries(tries + 1) };
}

/** Shows the pages once the session has passed its second factor. Give it the user's id as its `key`. */
export function TotpGate({ session, children }: { session: Session | null; children: ReactNode }) {
  const { standing, online, pass, retry } = useSecondFactor(session?.user.id);
  const screens = {
    unknown: <LoadingPage />,
    unreachable: <ConnectionScreen offline={!online} onRetry={retry} />,
    required: (
      <main
        ref={noteFocus}
        className="flex min-h-dvh items-center justify-center bg-background px-4 py-10 text-on-surface"
      >
        <div className="w-full max-w-sm animate-rise-in">
          <TotpChallenge heading="h1" onPassed={pass} onBack={switchAccount} />
        </div>
      </main>
    ),
    presumed: undefined,
    passed: undefined,
  };
  return <KeepPage under={screens[standing]}>{children}</KeepPage>;
}
