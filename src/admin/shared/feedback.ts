import { showError, showToast } from '@/core/notices/toast';
import { translate } from '@/core/texts';
import { useRunOnce } from '@/ui/useRunOnce';
import { UnseenChange } from '../data/unseen';

export const showSuccess = (message: string, icon = 'check_circle') => showToast({ message, icon });

/** Staff read a failure for longer than users do. */
export const showStaffError = (message: string) => showError(message, { duration: 5000 });

/** For a write that succeeded in part; it stays long enough to be read. */
export const showWarning = (message: string) =>
  showToast({ message, icon: 'warning', colorClass: 'bg-warning text-on-warning', duration: 9000 });

/** Runs one write at a time. A failure is logged under `logAs` and shown as a toast. */
export function useWrite(logAs: string, failure: string | ((error: unknown) => string)) {
  const { run, isRunning } = useRunOnce();
  const write = (action: () => Promise<unknown>) =>
    void run(() =>
      action().catch((error) => {
        console.error(logAs, error);
        if (error instanceof UnseenChange) {
          showWarning(translate('adminPage.changedMeanwhile', { now: error.summary }));
          return;
        }
        showStaffError(typeof failure === 'string' ? failure : failure(error));
      }),
    );
  return [write, isRunning] as const;
}
