import { useEffect, useState } from 'react';
import { beginLoading } from '@/core/platform/idle';
import { Spinner } from '@/ui/Spinner';
import { ConnectionScreen } from './ConnectionScreen';

const PATIENCE_MS = 8000;

/**
 * The spinner fades in late, so that a start from the device's own data shows no flicker. When no answer comes for
 * long, `onRetry` is offered in its place.
 */
export function LoadingPage({ onRetry }: { onRetry?: () => void }) {
  const [isLate, setLate] = useState(false);
  useEffect(beginLoading, []);
  useEffect(() => {
    const timer = setTimeout(setLate, PATIENCE_MS, true);
    return () => clearTimeout(timer);
  }, []);
  if (isLate && onRetry) return <ConnectionScreen offline={false} onRetry={onRetry} />;
  return (
    <div className="flex min-h-dvh items-center justify-center bg-background">
      <div className="animate-fade-in [animation-delay:250ms] [animation-fill-mode:both]">
        <Spinner size="xl" />
      </div>
    </div>
  );
}
