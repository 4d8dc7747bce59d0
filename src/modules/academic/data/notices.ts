import { showFailure, withReason } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { translate } from '@/core/texts';
import { FileTooLargeError } from './files';

export const showUploadFailure = (message: string, error: unknown) =>
  error instanceof FileTooLargeError
    ? showError(withReason(message, translate('academicPage.resource.tooLarge')))
    : showFailure(message, error);

export const showSaveFailure = (error: unknown) =>
  showFailure(translate('academicPage.saveFailed'), error);
