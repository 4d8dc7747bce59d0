import { useEffect } from 'react';
import { beginLoading } from '@/core/platform/idle';
import { Spinner } from '@/ui/Spinner';

/** The spinner fades in late, so that a start from the device's own data shows no flicker. */
export function LoadingPage() {
  useEffect(beginLoading, []);
  return (
    <div className="flex min-h-dvh items-center justify-center bg-background">
      <div className="animate-fade-in [animation-delay:250ms] [animation-fill-mode:both]">
        <Spinner size="xl" />
      </div>
    </div>
  );
}
