/*
 * Runs the PIN recovery request and reports its outcome through one of two callbacks, together
 * with a flag that is true while it runs.
 */
import { withMailbox } from '@/core/notices/mailbox';
import { useTranslation } from '@/core/texts';
import { useRunOnce } from '@/ui/useRunOnce';
import { recoverAdminPin } from '../data/pin';

/** Has a new PIN mailed; each callback gets the sentence to show. */
export function usePinRecovery(onSent: (text: string) => void, onFailed: (text: string) => void) {
  const { t } = useTranslation();
  const { run, isRunning } = useRunOnce(() => onFailed(t('adminPage.pin.noConnection')));
  const recover = () =>
    void run(async () => {
      // An ok response without success in its body counts as a failure. The server's own sentence
      // is preferred in both cases.
      const { ok, data } = await recoverAdminPin();
      if (ok && data?.success) onSent(await withMailbox(data.message ?? t('adminPage.pin.sent')));
      else onFailed(data?.error ?? t('adminPage.pin.notRecovered'));
    });
  return [recover, isRunning] as const;
}
