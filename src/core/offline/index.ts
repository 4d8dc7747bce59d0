// Connects the offline support with the database client, the session, the query cache and the worker.

import type { QueryClient } from '@tanstack/react-query';
import { config } from '../config';
import { restoreFormer } from '../data/cacheStore';
import { databaseUrl, db, onMissingToken, usableSession } from '../data/database';
import { repeatFailedReads } from './failedReads';
import { OfflineLayer, tellRefusal } from './layer';
import type { OfflineOperation } from './operation';
import { keepPendingShown } from './optimistic';
import { takeRememberedRefusals } from './refusals';
import { registerWorker } from './registerWorker';
import type { Access } from './replay';
import { copySession } from './sessionCopy';
import { isPlatformOnline } from './store';
import { askWorkerToSync, SYNC_FLUSH } from './workerProtocol';
import { wrapTable } from './wrapper';

export { isNetworkError } from './failures';
export { applyToRows, buildOptimisticData } from './optimistic';
export { readQueue } from './queue';
export type { ConflictChoice, SyncConflict } from './store';

type Session = { access_token: string; user: { id: string } } | null;

const toAccess = (session: Session): Access | null =>
  session && {
    address: databaseUrl,
    publicKey: config.publicKey,
    userId: session.user.id,
    token: session.access_token,
  };

const layer = new OfflineLayer({
  address: databaseUrl,
  publicKey: config.publicKey,
  // A session that can't be had counts as no access, and the replay then ends without sending
  // anything.
  access: () => usableSession().then(toAccess, () => null),
  hasToken() {
    db.auth.allowRenewal();
    // Being signed out also gives true, because the promise still resolves; only a rejection means
    // that the token is missing.
    return usableSession().then(
      () => true,
      () => false,
    );
  },
  timer(run, ms) {
    // Hands back the function that cancels the timer, so the layer needn't know what kind of timer
    // it is.
    const timer = setTimeout(run, ms);
    return () => clearTimeout(timer);
  },
  queued: askWorkerToSync,
});

export const useOfflineStore = layer.store;
export const probeHealth = layer.probe.run;
/**
 * Wrapped in a function because `flush` reads private fields and would throw if it were called
 * without its layer.
 */
export const flushQueue = () => layer.flush();
export const sendTogether = (userId: string, operations: OfflineOperation[]) =>
  layer.sendTogether(userId, operations);
export const discardWrite = (operation: OfflineOperation) => layer.discard(operation);
/** Discards the signed-in user's queued writes. */
export const clearQueue = () => layer.queue.change(() => []);

let isConfigured = false;

/** Once at start-up: from here on writes survive a lost connection. */
export function configureOfflineSync({ queryClient }: { queryClient: QueryClient }) {
  // A second run would wrap `db.from` again, so that each write went through the layer twice, and
  // would double the listeners.
  if (isConfigured) return;
  isConfigured = true;
  // Comes before the listeners and the loading of the queue, whose callbacks use the cache to show
  // queued writes and to invalidate queries.
  layer.cache = queryClient;
  // The original method is taken before the next line replaces it; looked up later, it would be
  // the wrapper calling itself without end.
  const openTable = db.from.bind(db) as (table: string) => object;
  db.from = ((table: string) => wrapTable(table, openTable(table), layer.write)) as typeof db.from;
  // Passed as a function, so that the operations are read when they are needed and not as they
  // stand now, before the queue is loaded.
  keepPendingShown(queryClient, () => layer.queue.operations);
  repeatFailedReads(queryClient, layer.store, layer.probe);
  followSession();
  followConnection(queryClient);
  followWorker();
  void start();
}

async function start() {
  // `pending` says nothing about the writes left from an earlier visit until the queue has been
  // loaded.
  await layer.queue.load();
  const refused = await takeRememberedRefusals().catch(() => []);
  // Just the table names are at hand here, so the message can't give a reason.
  if (refused.length > 0) void tellRefusal(refused.map((table) => ({ table })));
  const { online, pending } = useOfflineStore.getState();
  if (!online || pending > 0) await probeHealth();
}

function followSession() {
  // Copies are chained so that they end in the order of the events: a slow copy of a session can't
  // overwrite the sign-out that followed it. The `catch` keeps the chain going after a failure.
  let copying = Promise.resolve();
  db.auth.onAuthStateChange((_event, session) => {
    copying = copying
      .then(() => copySession(toAccess(session)))
      .catch((error) => console.warn('The session could not be left for the worker:', error));
    // Returns at once while the queue is already loaded for this user, so a mere renewal of the
    // token costs nothing.
    void layer.changeUser();
    const { online, pending } = useOfflineStore.getState();
    if (session && isPlatformOnline() && (!online || pending > 0)) void probeHealth();
  });
  onMissingToken(() => {
    // A missing token is treated like a lost connection: `flush` sends nothing while the store is
    // offline, and the probe goes on trying.
    useOfflineStore.getState().setOnline(false);
    layer.probe.keepGoing();
  });
}

function followConnection(queryClient: QueryClient) {
  const { setOnline } = useOfflineStore.getState();
  addEventListener('offline', () => {
    setOnline(false);
    layer.probe.schedule();
  });
  addEventListener('online', () => {
    db.auth.allowRenewal();
    // Has to come before `flushQueue`, which does nothing while the store says offline.
    setOnline(true);
    if (useOfflineStore.getState().pending > 0) void flushQueue();
    void queryClient.resumePausedMutations();
    void queryClient.refetchQueries({ type: 'active', stale: true });
  });
  // Set before the subscription below, so that the state at start-up doesn't count as a change and
  // set off a restore or a refetch.
  setOnline(isPlatformOnline());
  useOfflineStore.subscribe(({ online }, before) => {
    // The store also reports changes of `pending`, conflicts and the like; only a switch between
    // online and offline matters here.
    if (online === before.online) return;
    // Offline, the cache is filled from what was kept earlier; the reads follow once the
    // connection is back.
    if (!online) return void restoreFormer(queryClient);
    void queryClient.refetchQueries({
      type: 'active',
      // These are also lists whose last read has failed.
      predicate: ({ state }) => state.isInvalidated,
    });
  });
}

function followWorker() {
  void registerWorker().then(askWorkerToSync);
  // `serviceWorker` is undefined where the browser doesn't offer workers, for example on a page
  // without HTTPS.
  navigator.serviceWorker?.addEventListener('message', ({ data }) => {
    if (data?.type !== SYNC_FLUSH) return;
    console.info('The background worker asks for the queued changes');
    // The browser wakes the worker when there is a connection, which it doesn't always tell the page.
    void (useOfflineStore.getState().online ? flushQueue() : probeHealth());
  });
}
