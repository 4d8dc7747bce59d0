import { showToast } from '@/core/notices/toast';
import { isNetworkError } from '@/core/offline';
import { translate } from '@/core/texts';

/** With the error of a write that can't be queued, it also says when the connection is to blame. */
export function showFailure(message: string, error?: unknown) {
  const reason = isNetworkError(error) && translate('common.controls.needsConnection');
  showToast({
    message: reason ? `${message.replace(/\.?$/, '.')} ${reason}` : message,
    icon: 'error',
    colorClass: 'bg-error text-on-error',
  });
}
