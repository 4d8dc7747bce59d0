import type { PersistedClient, Persister } from '@tanstack/react-query-persist-client';
import { ObjectStore } from './offline/objectDatabase';
import { getCurrentUserId } from './session';

const SAVE_DELAY_MS = 500;

interface Copy {
  owner: string;
  client: PersistedClient;
}

const copies = new ObjectStore('corvelle_cache', 'copies');
const COPY = 'queries';

/** Whose rows the page holds. It changes only together with the emptying of the cache. */
let owner = getCurrentUserId();
let waiting: { client: PersistedClient; timer: ReturnType<typeof setTimeout> } | undefined;

function forgetWaiting() {
  clearTimeout(waiting?.timer);
  waiting = undefined;
}

async function saveNow() {
  if (!waiting) return;
  const copy: Copy = { owner, client: waiting.client };
  forgetWaiting();
  await copies
    .set(COPY, copy)
    .catch((error) => console.warn('The copy for the next start could not be kept:', error));
}

/** Keeps the query cache between starts, and gives it back only to the user it belongs to. */
export const cacheStore: Persister = {
  persistClient(client) {
    if (waiting) waiting.client = client;
    else waiting = { client, timer: setTimeout(saveNow, SAVE_DELAY_MS) };
  },
  async restoreClient() {
    const copy = await copies.get<Copy>(COPY).catch(() => undefined);
    return copy?.owner === owner ? copy.client : undefined;
  },
  async removeClient() {
    forgetWaiting();
    await copies.remove(COPY).catch(() => {});
  },
};

export const isCacheOwner = (userId: string) => userId === owner;

export function setCacheOwner(userId: string) {
  forgetWaiting();
  owner = userId;
}

// A row entered offline just before the page closes must stand in the lists of the next start. Phones
// close hidden pages without another word.
globalThis.addEventListener?.('pagehide', saveNow);
globalThis.document?.addEventListener('visibilitychange', saveNow);
