import { lazy, type ReactNode, Suspense } from 'react';
import { APP_VERSION } from '@/core/platform';
import { ConnectionScreen } from '@/shell/ConnectionScreen';
import { LoadingPage } from '@/shell/LoadingPage';
import { useGate } from '@/shell/useGate';

const Suspended = lazy(() => import('@/pages/auth/Suspended'));
const UpdateRequired = lazy(() => import('@/pages/auth/UpdateRequired'));
const AcceptTerms = lazy(() => import('@/pages/auth/AcceptTerms'));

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
    suspended: <Suspended />,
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
