import type { Session } from '@supabase/supabase-js';
import { lazy, type ReactNode, Suspense, useEffect, useState } from 'react';
import { restartAt } from '@/core/auth/accounts';
import { useOfflineStore } from '@/core/offline';
import { loadTexts, storedLanguage } from '@/core/texts';
import { checkSecondFactor } from '@/core/totp/secondFactor';
import { forgetVerified, rememberVerified, wasVerified } from '@/core/totp/verifiedSession';
import { switchAccount } from '@/ui/chrome/accountActions';
import { LoadingPage } from './LoadingPage';

const ASK_AGAIN_MS = 12_000;
const PAINT_MS = 100;

const TotpChallenge = lazy(async () => {
  const [{ TotpChallenge }] = await Promise.all([
    import('./TotpChallenge'),
    loadTexts(storedLanguage(), 'auth'),
  ]);
  return { default: TotpChallenge };
});

/**
 * Where the gate stands. `presumed`: the pages show, but only because nobody could be asked yet, or
 * because this session had passed before.
 */
type Standing = 'unknown' | 'presumed' | 'passed' | 'required';

function useSecondFactor(userId: string | undefined) {
  const [standing, setStanding] = useState<Standing>(() => {
    if (!userId) return 'passed';
    return wasVerified() ? 'presumed' : 'unknown';
  });
  const online = useOfflineStore((store) => store.online);
  const isSettled = standing === 'passed' || standing === 'required';

  // biome-ignore lint/correctness/useExhaustiveDependencies: the connection's return is a reason to ask
  useEffect(() => {
    if (isSettled) return undefined;
    let next: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    const ask = async () => {
      // Pages that show already are painted first.
      if (standing === 'presumed') await new Promise((resolve) => setTimeout(resolve, PAINT_MS));
      const state = await checkSecondFactor();
      if (isOver) return;
      if (state === 'offline' || (state === 'unclear' && wasVerified())) {
        setStanding('presumed');
        next = setTimeout(ask, ASK_AGAIN_MS);
        return;
      }
      if (state === 'passed') rememberVerified();
      else forgetVerified();
      setStanding(state === 'passed' ? 'passed' : 'required');
    };
    void ask();
    return () => {
      isOver = true;
      clearTimeout(next);
    };
  }, [isSettled, online]);

  const pass = async () => {
    rememberVerified();
    // The sign-in page has nothing more to offer to somebody who has just come in.
    if (location.pathname === '/login') await restartAt('/dashboard');
    setStanding('passed');
  };
  return { standing, pass };
}

/** Shows the pages once the session has passed its second factor. To be keyed by the user's id. */
export function TotpGate({ session, children }: { session: Session | null; children: ReactNode }) {
  const { standing, pass } = useSecondFactor(session?.user.id);
  if (standing === 'unknown') return <LoadingPage />;
  if (standing !== 'required') return children;

  return (
    <Suspense fallback={<LoadingPage />}>
      <main className="flex min-h-dvh items-center justify-center bg-background px-4 py-10 text-on-surface">
        <div className="w-full max-w-sm animate-rise-in">
          <TotpChallenge heading="h1" onPassed={pass} onBack={switchAccount} />
        </div>
      </main>
    </Suspense>
  );
}
