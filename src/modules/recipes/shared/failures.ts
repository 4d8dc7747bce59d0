import { showToast } from '@/core/notices';
import { isNetworkError, useOfflineStore } from '@/core/offline';
import { translate } from '@/core/texts';

export const isConnectionFailure = (error: unknown) =>
  isNetworkError(error) || !useOfflineStore.getState().online;

export const showError = (message: string) =>
  showToast({ message, icon: 'error', colorClass: 'bg-error text-on-error' });

/** Says what has failed, and that it was the connection when it was. */
export function showFailure(message: string, error: unknown) {
  if (!isConnectionFailure(error)) return showError(message);
  showError(`${message.replace(/\.$/, '')}. ${translate('recipesPage.needsConnection')}`);
}

export const showChangeFailed = (error: unknown) =>
  showFailure(translate('recipesPage.changeFailed'), error);
