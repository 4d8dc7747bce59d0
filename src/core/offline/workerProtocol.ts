/** The event that the browser sends to the worker as soon as there is a connection. */
export const SYNC_TAG = 'supabase-offline-sync';

/** The worker's message to open pages: send what is queued. */
export const SYNC_FLUSH = 'SYNC_FLUSH';

interface SyncRegistration extends ServiceWorkerRegistration {
  sync?: { register(tag: string): Promise<void> };
}

/**
 * Each registration fires once, at once when there is a connection; so every queued write asks
 * again, in case the page is closed before the connection returns.
 */
export async function askWorkerToSync(): Promise<void> {
  try {
    const registration: SyncRegistration | undefined =
      await globalThis.navigator?.serviceWorker?.getRegistration();
    // The first visit's worker may still be on its way.
    if (registration?.active) await registration.sync?.register(SYNC_TAG);
  } catch (error) {
    console.warn('Background sync is not available:', error);
  }
}

/** The cache in which the worker keeps the application's own files. */
export const APP_FILES_CACHE = 'files';

/** A page's message to the worker, which answers with nothing or with an error. */
export const CLEAR_CACHES = 'CLEAR_CACHES';
