import { isNetworkError } from '../offline/failures';
import { translate } from '../texts';
import { showError } from './toast';

export const withReason = (message: string, reason: string) =>
  `${message.replace(/\.?$/, '.')} ${reason}`;

/** For an action that can't be queued: if that is why it failed, adds that it needs a connection. */
export const showFailure = (message: string, error: unknown) =>
  showError(
    isNetworkError(error)
      ? withReason(message, translate('common.controls.needsConnection'))
      : message,
  );
