import { isNetworkError } from '../offline/failures';
import { translate } from '../texts';
import { showError } from './toast';

export const withReason = (message: string, reason: string) =>
  `${message.replace(/\.?$/, '.')} ${reason}`;

/** For an action that can't be queued: it also says when the connection is to blame. */
export const showFailure = (message: string, error: unknown) =>
  showError(
    isNetworkError(error)
      ? withReason(message, translate('common.controls.needsConnection'))
      : message,
  );
