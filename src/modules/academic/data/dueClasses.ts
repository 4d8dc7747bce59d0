// A subject's classes are made anew once the server has its schedule. Until then the device notes the subject, since the
// page may be closed, and since a queued change may be merged with another device's, or lose to it.

import { useEffect } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import type { RowEdit } from '@/core/data/ownRows';
import { readQueue, useOfflineStore } from '@/core/offline';
import { exclusively } from '@/core/offline/locks';
import { namedRowIds } from '@/core/offline/operation';
import { whenPageIdle } from '@/core/platform/idle';
import { readLocalJson, writeLocalList } from '@/core/platform/localValues';
import type { Schedule } from './reminders';

const keyOf = (userId: string) => `${userId}_academic_due_classes`;
const readDue = (userId: string) => (readLocalJson(keyOf(userId)) ?? []) as Schedule[];

/** The subjects as they were saved here, which tells what reminders the device has. */
export const dueOf = (userId: string, subjectId: string) =>
  readDue(userId).filter(({ id }) => id === subjectId);

export function noteClasses(
  userId: string,
  { id, semester_id, schedule, notification_minutes }: RowEdit<'academic_subjects'>,
) {
  const noted = { id, semester_id, schedule, notification_minutes };
  writeLocalList(keyOf(userId), [...readDue(userId), noted]);
}

/** Takes one note away: the subject may have been saved again since. */
function settleClasses(userId: string, subjectId: string) {
  const due = readDue(userId);
  const done = due.findIndex(({ id }) => id === subjectId);
  writeLocalList(
    keyOf(userId),
    due.filter((_, place) => place !== done),
  );
}

const isQueued = async (userId: string, subjectId: string) =>
  (await readQueue(userId)).some(
    (write) => write.table === 'academic_class_sessions' || namedRowIds(write).includes(subjectId),
  );

/** In one page at a time: two would double the classes, or end with those of an older schedule. */
export const whenDue = (userId: string, subjectId: string, renew: () => Promise<void>) =>
  exclusively(`academic_classes_${subjectId}`, async () => {
    if (dueOf(userId, subjectId).length === 0 || (await isQueued(userId, subjectId))) return;
    await renew();
    // Somebody else, who may be signed in by now, can't read the subject.
    const isSettled = userId === getCurrentUserId() && !(await isQueued(userId, subjectId));
    if (isSettled) settleClasses(userId, subjectId);
  });

async function renewDueClasses() {
  const userId = getCurrentUserId();
  for (const id of new Set(readDue(userId).map((subject) => subject.id))) {
    try {
      const { renewClasses } = await import('./subjects');
      await renewClasses(userId, id);
    } catch (error) {
      console.error('Failed to sync sessions', error);
    }
  }
}

/** Renews them when a page opens, and whenever the queue has moved. */
export function useDueClasses() {
  const online = useOfflineStore((state) => state.online);
  const pending = useOfflineStore((state) => state.pending);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `pending` falls when a write has arrived
  useEffect(() => {
    if (online) void whenPageIdle().then(renewDueClasses);
  }, [online, pending]);
}
