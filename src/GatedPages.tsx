import { lazy, type ReactNode, Suspense } from 'react';
import { useLocation } from 'react-router';
import { APP_VERSION } from '@/core/platform';
import { withTexts } from '@/core/texts';
import { ConnectionScreen } from '@/shell/ConnectionScreen';
import { LoadingPage } from '@/shell/LoadingPage';
import { useGate } from '@/shell/useGate';

const Suspended = lazy(() => withTexts(import('@/pages/auth/Suspended'), 'suspended'));
const UpdateRequired = lazy(() => withTexts(import('@/pages/auth/UpdateRequired'), 'appInfo'));
const AcceptTerms = lazy(() => withTexts(import('@/pages/auth/AcceptTerms'), 'legal', 'appInfo'));

/** A suspended account may still write to support, as a guest does. */
function SuspendedGate({ children }: { children: ReactNode }) {
  return /^\/support\/(tickets|guest-)/.test(useLocation().pathname) ? children : <Suspended />;
}

interface GatedPagesProps {
  userId: string | undefined;
  sessionChecked: boolean;
  children: ReactNode;
}

/** The pages, or the screen of the first gate that is shut. */
export function GatedPages({ userId, sessionChecked, children }: GatedPagesProps) {
  const { gate, update, retry, acceptTerms } = useGate(userId, sessionChecked);
  const screens = {
    failed: <ConnectionScreen offline={false} onRetry={retry} />,
    offline: <ConnectionScreen offline onRetry={retry} />,
    loading: <LoadingPage />,
    suspended: <SuspendedGate>{children}</SuspendedGate>,
    update: (
      <UpdateRequired
        currentVersion={APP_VERSION}
        requiredVersion={update.version}
        downloadUrl={update.link}
      />
    ),
    terms: <AcceptTerms onAccept={acceptTerms} />,
    open: children,
  };
  return (
    <Suspense fallback={<div className="min-h-dvh bg-background" />}>{screens[gate]}</Suspense>
  );
}
