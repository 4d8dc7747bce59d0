import { useEffect, useState } from 'react';
import { beginLoading } from '@/core/platform/idle';
import { Spinner } from '@/ui/Spinner';
import { ConnectionScreen } from './ConnectionScreen';

const PATIENCE_MS = 12_000;
const BREAK_MS = 1000;

/** One gate after another may render this page while the user waits for the same thing. */
const wait = { since: 0, seen: 0 };

function useIsLate() {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const now = Date.now();
    if (now - wait.seen > BREAK_MS) wait.since = now;
    const timer = isLate ? 0 : setTimeout(setLate, wait.since + PATIENCE_MS - now, true);
    return () => {
      clearTimeout(timer);
      wait.seen = Date.now();
    };
  }, [isLate]);
  const waitAnew = () => {
    wait.since = Date.now();
    setLate(false);
  };
  return { isLate, waitAnew };
}

/**
 * The spinner fades in late, so that a start from the device's own data shows no flicker. When no answer comes for
 * long, `onRetry` is offered in its place.
 */
export function LoadingPage({ onRetry }: { onRetry?: () => void }) {
  const { isLate, waitAnew } = useIsLate();
  useEffect(beginLoading, []);
  if (isLate && onRetry) {
    const retry = () => {
      waitAnew();
      onRetry();
    };
    return <ConnectionScreen offline={false} onRetry={retry} />;
  }
  return (
    <div className="flex min-h-dvh items-center justify-center bg-background">
      <div className="animate-fade-in [animation-delay:250ms] [animation-fill-mode:both]">
        <Spinner size="xl" />
      </div>
    </div>
  );
}
