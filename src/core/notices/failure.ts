import { isNetworkError } from '../offline/failures';
import { translate } from '../texts';
import { showError } from './toast';

export const withReason = (message: string, reason: string) =>
  `${message.replace(/\.?$/, '.')} ${reason}`;

/** Shows that an action has failed. If the connection was lost, adds that the action needs one. */
export const showFailure = (message: string, error: unknown) =>
  showError(
    isNetworkError(error)
      ? withReason(message, translate('common.controls.needsConnection'))
      : message,
  );
