import { useEffect, useState } from 'react';
import { beginLoading } from '@/core/platform/idle';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Spinner } from '@/ui/Spinner';

const SPINNER_MS = 500;
const PATIENCE_MS = 12_000;
const BREAK_MS = 1000;

// One gate after another may render this page while the user waits for the same thing.
let since = 0;
let shownUntil = 0;

/**
 * The spinner fades in late, so that a start from the device's own data shows no flicker. When no answer comes for
 * long, the page says so: it may be a slow line as well as a lost one.
 */
export function LoadingPage() {
  const { t } = useTranslation();
  const [begun] = useState(() => (Date.now() - shownUntil > BREAK_MS ? Date.now() : since));
  const [waited] = useState(() => Date.now() - begun);
  const [isLate, setLate] = useState(waited > PATIENCE_MS);
  useEffect(beginLoading, []);
  useEffect(() => {
    since = begun;
    shownUntil = Number.POSITIVE_INFINITY;
    const timer = setTimeout(setLate, begun + PATIENCE_MS - Date.now(), true);
    return () => {
      clearTimeout(timer);
      shownUntil = Date.now();
    };
  }, [begun]);

  return (
    <div className="flex min-h-dvh flex-col items-center justify-center bg-background px-4 text-center text-on-surface">
      <div className="animate-fade-in" style={{ animationDelay: `${SPINNER_MS - waited}ms` }}>
        <Spinner size="xl" />
      </div>
      {isLate && (
        // Without a height of its own, the spinner stays where it is.
        <div role="alert" className="h-0 w-full max-w-sm">
          <div className="animate-fade-in space-y-4 py-6">
            <h1 className="font-semibold">{t('common.takesLong')}</h1>
            <PrimaryButton variant="secondary" icon="refresh" onClick={() => location.reload()}>
              {t('common.retry')}
            </PrimaryButton>
          </div>
        </div>
      )}
    </div>
  );
}
