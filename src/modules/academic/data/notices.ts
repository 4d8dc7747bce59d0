import { showToast } from '@/core/notices/toast';
import { isNetworkError } from '@/core/offline';
import { translate } from '@/core/texts';
import { FileTooLargeError } from './files';

export const showSuccess = (message: string) => showToast({ message });

/** Adds the reason, where it is one that the student can do something about. */
export function showFailure(message: string, error?: unknown) {
  const reasons = [
    error instanceof FileTooLargeError && translate('academicPage.resource.tooLarge'),
    isNetworkError(error) && translate('academicPage.needsConnection'),
  ].filter(Boolean);
  showToast({
    message: reasons.length ? `${message.replace(/\.?$/, '.')} ${reasons.join(' ')}` : message,
    icon: 'error',
    colorClass: 'bg-error text-on-error',
  });
}

export const showSaveFailure = (error: unknown) =>
  showFailure(translate('academicPage.saveFailed'), error);
