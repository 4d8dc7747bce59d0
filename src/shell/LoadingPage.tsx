import { useEffect, useState } from 'react';
import { beginLoading } from '@/core/platform/idle';
import { Spinner } from '@/ui/Spinner';
import { ConnectionScreen } from './ConnectionScreen';

const PATIENCE_MS = 12_000;
const BREAK_MS = 1000;

// One gate after another may render this page while the user waits for the same thing.
let since = 0;
let lastSeen = 0;

/**
 * The spinner fades in late, so that a start from the device's own data shows no flicker. When no answer comes for
 * long, `onRetry` is offered in its place.
 */
export function LoadingPage({ onRetry }: { onRetry?: () => void }) {
  const [isLate, setLate] = useState(false);
  useEffect(beginLoading, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another try begins another wait
  useEffect(() => {
    const now = Date.now();
    if (now - lastSeen > BREAK_MS) since = now;
    const timer = setTimeout(setLate, since + PATIENCE_MS - now, true);
    return () => {
      clearTimeout(timer);
      lastSeen = Date.now();
    };
  }, [isLate]);

  const retry = () => {
    since = Date.now();
    setLate(false);
    onRetry?.();
  };
  if (isLate && onRetry) return <ConnectionScreen offline={false} onRetry={retry} />;
  return (
    <div className="flex min-h-dvh items-center justify-center bg-background">
      <div className="animate-fade-in [animation-delay:250ms] [animation-fill-mode:both]">
        <Spinner size="xl" />
      </div>
    </div>
  );
}
