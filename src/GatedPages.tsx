import type { Session } from '@supabase/supabase-js';
import { useLocation } from 'react-router';
import { APP_VERSION } from '@/core/platform';
import { withTexts } from '@/core/texts';
import { ConnectionScreen } from '@/shell/ConnectionScreen';
import { KeepPage } from '@/shell/KeepPage';
import { LoadingPage } from '@/shell/LoadingPage';
import { TotpGate } from '@/shell/TotpGate';
import { useGate } from '@/shell/useGate';
import { lazyPart } from '@/ui/lazyPart';
import { AppRoutes } from './routes';

const Suspended = lazyPart(() => withTexts(import('@/pages/auth/Suspended'), 'suspended'));
const UpdateRequired = lazyPart(() => withTexts(import('@/pages/auth/UpdateRequired'), 'appInfo'));
const AcceptTerms = lazyPart(() =>
  withTexts(import('@/pages/auth/AcceptTerms'), 'legal', 'appInfo'),
);

/** A suspended account may still write to support, as a guest does. */
const SUPPORT = /^\/support\/(tickets|guest-)/;

interface GatedPagesProps {
  session: Session | null;
  sessionChecked: boolean;
}

/** The pages, or the screen of the first gate that is shut. */
export function GatedPages({ session, sessionChecked }: GatedPagesProps) {
  const userId = session?.user.id;
  const { gate, update, retry, acceptTerms } = useGate(userId, sessionChecked);
  const pages = <AppRoutes session={session} />;
  const { pathname } = useLocation();
  // These pages don't wait for the gates: they tell what becomes of a mail's link, and show no data of the account.
  const awaitsLink = pathname === '/reset-password' && !sessionChecked;
  if (awaitsLink || pathname === '/email-confirmed') return pages;

  const screens = {
    failed: <ConnectionScreen offline={false} onRetry={retry} />,
    offline: <ConnectionScreen offline onRetry={retry} />,
    loading: <LoadingPage />,
    suspended: SUPPORT.test(pathname) ? undefined : <Suspended />,
    update: (
      <UpdateRequired
        currentVersion={APP_VERSION}
        requiredVersion={update.version}
        downloadUrl={update.link}
      />
    ),
    terms: <AcceptTerms onAccept={acceptTerms} />,
    open: undefined,
  };
  return (
    <KeepPage under={screens[gate]}>
      <TotpGate key={userId} session={session}>
        {pages}
      </TotpGate>
    </KeepPage>
  );
}
