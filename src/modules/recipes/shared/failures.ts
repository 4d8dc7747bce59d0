/*
 * Classifies errors and reports failed changes; while the app is offline, every error counts as a
 * connection failure.
 */
import { showFailure } from '@/core/notices/failure';
import { isNetworkError, useOfflineStore } from '@/core/offline';
import { translate } from '@/core/texts';

export const isConnectionFailure = (error: unknown) =>
  isNetworkError(error) || !useOfflineStore.getState().online;

export const showChangeFailed = (error: unknown) =>
  showFailure(translate('recipesPage.changeFailed'), error);
