import { useEffect, useState } from 'react';
import { useOfflineStore } from '@/core/offline';
import { beginLoading } from '@/core/platform/idle';
import { reloadFromServer } from '@/core/platform/reload';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Spinner } from '@/ui/Spinner';

const PATIENCE_MS = 12_000;
/** Without a connection, a page can only come from the device, which takes less time. */
const OFFLINE_PATIENCE_MS = 3000;
/** A loading page that shows within this time after another one continues its wait. */
const BREAK_MS = 1000;

const waitFrom = (start: number, spinnerMs = 500) => ({ start, spinnerAt: start + spinnerMs });

// One gate after another may render this page while the user waits for the same thing. The first wait began when
// the document was opened, and its spinner goes on from there.
let lastWait = waitFrom(performance.timeOrigin, 1000);
let shownUntil = 0;

/**
 * The spinner fades in late, so that a start from the device's own data shows no flicker. When no answer comes for
 * long, or none can come without a connection, the page says so.
 */
export function LoadingPage() {
  const { t } = useTranslation();
  const online = useOfflineStore((store) => store.online);
  const [wait] = useState(() => {
    const isFirst = document.querySelector('#root:empty') !== null;
    const goesOn = isFirst || Date.now() - shownUntil < BREAK_MS;
    return goesOn ? lastWait : waitFrom(Date.now());
  });
  const [spinnerDelay] = useState(() => wait.spinnerAt - Date.now());
  const lateAt = wait.start + (online ? PATIENCE_MS : OFFLINE_PATIENCE_MS);
  const [isLate, setLate] = useState(() => Date.now() > lateAt);
  useEffect(beginLoading, []);
  useEffect(() => {
    lastWait = wait;
    shownUntil = Number.POSITIVE_INFINITY;
    return () => {
      shownUntil = Date.now();
    };
  }, [wait]);
  useEffect(() => {
    const timer = setTimeout(setLate, lateAt - Date.now(), true);
    return () => clearTimeout(timer);
  }, [lateAt]);

  return (
    <div className="flex min-h-dvh flex-col items-center justify-center bg-background px-4 text-center text-on-surface">
      <div className="flex animate-fade-in" style={{ animationDelay: `${spinnerDelay}ms` }}>
        <Spinner size="xl" />
      </div>
      {isLate && (
        // Has no height, so that the spinner stays where it is.
        <div role="alert" className="h-0 w-full max-w-sm">
          <div className="animate-fade-in space-y-4 py-6">
            <h1 className="font-semibold">
              {t(online ? 'common.takesLong' : 'common.offlineNoDataTitle')}
            </h1>
            <PrimaryButton
              variant="secondary"
              icon="refresh"
              onClick={({ currentTarget }) => reloadFromServer(() => currentTarget.isConnected)}
            >
              {t('common.retry')}
            </PrimaryButton>
          </div>
        </div>
      )}
    </div>
  );
}
