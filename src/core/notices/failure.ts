import { isNetworkError } from '../offline/failures';
import type { TextKey } from '../texts/keys';
import { translate } from '../texts/lookup';
import { showError } from './toast';

const MISSING_ROW = 'PGRST116';
const MISSING_PARENT = '23503';

/** The text that says why a write has failed, if a person can make something of the reason. */
export function reasonFor(error: unknown): TextKey | undefined {
  if (isNetworkError(error)) return 'common.controls.needsConnection';
  const { code, message } = (error ?? {}) as { code?: unknown; message?: unknown };
  if (code === MISSING_ROW) return 'common.controls.deletedElsewhere';
  if (code !== MISSING_PARENT) return undefined;
  return `common.controls.${/account/.test(String(message)) ? 'accountDeleted' : 'parentDeleted'}`;
}

export const withReason = (message: string, reason: string) =>
  `${message.replace(/\.?$/, '.')} ${reason}`;

/** What has failed, and why if that is known. */
export function explain(message: string, error: unknown) {
  const reason = reasonFor(error);
  return reason ? withReason(message, translate(reason)) : message;
}

/** Shows that an action has failed, and why if that is known. */
export const showFailure = (message: string, error: unknown) => showError(explain(message, error));
