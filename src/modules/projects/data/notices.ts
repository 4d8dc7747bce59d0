import { showError } from '@/core/notices/toast';
import { translate } from '@/core/texts';

const RETRY_TOAST_MS = 30_000;

/** For a failed write whose form is gone, so that the toast holds the only copy. */
export const offerRetry = (message: string, retry: () => unknown) =>
  showError(message, {
    action: { label: translate('common.retry'), onClick: () => void retry() },
    duration: RETRY_TOAST_MS,
  });
