import { isNetworkError } from '@/core/offline';

/** What the service itself said; nothing when it was never reached. */
export const wordsOf = (error: unknown) =>
  error instanceof Error && !isNetworkError(error) ? error.message : '';
