import { showFailure, withReason } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { translate } from '@/core/texts';
import { Refused } from '@/ui/chrome/invitations';
import { FileTooLargeError } from './files';

/** For what a project or resource was saved without: a file, an exam or an invitation. */
export function showUploadFailure(message: string, error: unknown) {
  if (error instanceof FileTooLargeError) {
    showError(withReason(message, translate('academicPage.resource.tooLarge')));
  } else if (error instanceof Refused) showError(withReason(message, error.message));
  else showFailure(message, error);
}

export const showSaveFailure = (error: unknown) =>
  showFailure(translate('academicPage.saveFailed'), error);
