import { useEffect, useMemo } from 'react';
import { create } from 'zustand';
import { getCurrentUserId } from '@/core/auth/session';
import { inEveryTab } from '@/core/data/otherTabs';
import { ObjectStore } from '@/core/device/indexedDb';
import { removeLocal, writeLocal } from '@/core/device/localValues';
import { exclusively } from '@/core/device/locks';
import { showToast } from '@/core/notices/toast';
import { useOfflineStore } from '@/core/offline';
import { fetchText } from '@/core/texts';
import { overDay } from '../rules/dayRecords';
import { type Change, daysIn, refreshAfter, sendChange } from './changes';
import { unsentKey } from './unsent';

export type RoutineSyncOperation = Change & {
  /** Assigned by the store, in the order of the saves. */
  id: number;
  userId: string;
  timestamp: number;
  /** How often the server has refused it. */
  retries: number;
  maxRetries: number;
};

/** How long a save waits for the server before it counts as kept on the device. */
const PATIENCE_MS = 3000;
const RETRY_MS = 20_000;

const records = new ObjectStore('FitnessSyncDB', 'sync_queue', {
  keyPath: 'id',
  autoIncrement: true,
});
const useQueue = create<{ all: RoutineSyncOperation[] }>()(() => ({ all: [] }));

/** The saves that somebody is still waiting for, by record: a refusal goes to them. */
const waiting = new Map<number, (refusal: unknown) => void>();
let retryTimer: ReturnType<typeof setTimeout> | undefined;

const ofCurrentUser = (all: RoutineSyncOperation[]) => {
  const userId = getCurrentUserId();
  return all.filter((record) => record.userId === userId);
};

/** Every save passes through the queue; one that is still waited for doesn't count as left behind. */
function publishCount() {
  const own = ofCurrentUser(useQueue.getState().all);
  const key = unsentKey(getCurrentUserId());
  if (own.length > 0) writeLocal(key, 'true');
  else removeLocal(key);
  useOfflineStore.setState({ pendingApart: own.filter(({ id }) => !waiting.has(id)).length });
}

async function loadQueue() {
  const all = await records.values<RoutineSyncOperation>();
  const known = useQueue.getState().all;
  const gone = known.filter(({ id }) => !all.some((record) => record.id === id));
  // Whichever tab sent them, the server now knows more than the cache.
  for (const record of gone) refreshAfter(record);
  if (gone.length > 0 || all.length !== known.length) useQueue.setState({ all });
  publishCount();
  return ofCurrentUser(all);
}

/** Otherwise a save in another tab would build on the data from before this one. */
const showEverywhere = inEveryTab('fitness_queue', (_shownIn: 'weekly_routine') => {
  loadQueue().catch((error) => console.error('Error loading queue:', error));
});

/**
 * No answer, an expired token, a suspended account (403) or a gateway's error says nothing about the change
 * itself.
 */
function isRefusal(error: unknown) {
  const { status = 0 } = error as { status?: number };
  return status >= 400 && status <= 500 && ![401, 403, 408, 429].includes(status);
}

/** Says whether the record has left the queue. A logged day never does: its sets exist nowhere else. */
async function handleRefusal(record: RoutineSyncOperation, error: unknown) {
  if (record.kind === 'day') return false;
  const reject = waiting.get(record.id);
  const retries = record.retries + 1;
  if (!reject && retries < record.maxRetries) {
    await records.put({ ...record, retries });
    return false;
  }
  const message = reject ? '' : await fetchText('fitnessPage.routineDropped');
  // Nothing is dropped without a word.
  if (!reject && !message) return false;
  await records.remove(record.id);
  if (reject) {
    reject(error);
  } else {
    console.error('Max retries reached for operation:', record);
    showToast({ message, icon: 'error', duration: 8000 });
  }
  return true;
}

async function replay() {
  const queue = await loadQueue();
  if (queue.length === 0 || !navigator.onLine) return;
  const subjectOf = (change: Change) => (change.kind === 'day' ? change.body.date : 'routine');
  // A refused record holds back only the later ones that it would overwrite.
  const settled = new Set<string>();
  for (const record of queue) {
    const subject = subjectOf(record);
    if (settled.has(subject) || record.userId !== getCurrentUserId()) continue;
    // The records of one day go as one, the latest value of each column winning.
    const batch =
      record.kind === 'day' ? queue.filter((one) => subjectOf(one) === subject) : [record];
    const change: Change =
      record.kind === 'day' ? { kind: 'day', body: daysIn(batch).reduce(overDay) } : record;
    if (record.kind === 'day') settled.add(subject);
    try {
      await sendChange(record.userId, change);
      for (const { id } of batch) await records.remove(id);
    } catch (error) {
      console.warn('Error flushing operation:', error);
      if (!isRefusal(error)) break;
      if (!(await handleRefusal(record, error))) settled.add(subject);
    }
  }
  writeLocal('fitness_last_sync', String(Date.now()));
  showEverywhere('weekly_routine');
}

/** Sends the signed-in user's changes in order, from one tab at a time. Never throws. */
export async function flushQueue() {
  try {
    await exclusively('fitness_sync', replay);
    const left = await loadQueue();
    clearTimeout(retryTimer);
    // Reception often comes back without an `online` event.
    if (left.length > 0) retryTimer = setTimeout(flushQueue, RETRY_MS);
  } catch (error) {
    console.error('Error loading queue:', error);
  }
}

/**
 * Resolves once the change is on the server or safely on the device. It is stored before it is sent,
 * so that neither a hanging request nor a closed page loses it.
 */
export async function enqueue(userId: string, change: Change) {
  let id: number;
  try {
    id = Number(
      await records.put({ ...change, userId, timestamp: Date.now(), retries: 0, maxRetries: 3 }),
    );
  } catch (error) {
    console.error('Error enqueuing operation:', error);
    await flushQueue();
    await sendChange(userId, change);
    return refreshAfter(change);
  }
  await new Promise<void>((resolve, reject) => {
    waiting.set(id, reject);
    setTimeout(resolve, PATIENCE_MS);
    // Shown at once, also while an earlier replay still holds the lock.
    showEverywhere('weekly_routine');
    void flushQueue().then(resolve);
  }).finally(() => {
    waiting.delete(id);
    publishCount();
  });
}

let isListening = false;

/** The listeners outlive the page that started them, so that a workout is also sent from other pages. */
function listen() {
  if (isListening) return;
  isListening = true;
  addEventListener('online', () => void flushQueue());
  useOfflineStore.subscribe((now, before) => {
    if (now.online && !before.online) void flushQueue();
  });
}

export function startSync() {
  listen();
  // Another tab may hold the lock for a while, and the changes should show meanwhile.
  loadQueue().then(
    (queue) => (queue.length > 0 ? flushQueue() : undefined),
    (error) => console.error('Error loading queue:', error),
  );
}

/** The signed-in user's changes that the server hasn't got yet. Mounting it sends them. */
export function useFitnessOfflineSync() {
  const all = useQueue((state) => state.all);
  useEffect(startSync, []);
  return { queue: useMemo(() => ofCurrentUser(all), [all]) };
}
