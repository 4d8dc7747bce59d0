// A subject's classes are renewed after its schedule is saved, and the page may be closed in between. The device notes
// such subjects until their classes are done.

import { useEffect } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import { type SyncConflict, useOfflineStore } from '@/core/offline';
import { whenPageIdle } from '@/core/platform/idle';
import { readLocalJson, writeLocalList } from '@/core/platform/localValues';

const keyOf = (userId: string) => `${userId}_academic_due_classes`;
const readDue = (userId: string) => (readLocalJson(keyOf(userId)) ?? []) as string[];

export const noteClasses = (userId: string, subjectId: string) =>
  writeLocalList(keyOf(userId), [...readDue(userId), subjectId]);

/** Takes one note away: the subject may have been saved again since. */
export function settleClasses(userId: string, subjectId: string) {
  const due = readDue(userId);
  const done = due.indexOf(subjectId);
  writeLocalList(
    keyOf(userId),
    due.filter((_, place) => place !== done),
  );
}

/** Never throws: what can't be renewed now stays noted. */
async function renewDueClasses() {
  const userId = getCurrentUserId();
  const due = readDue(userId);
  if (due.length === 0) return;
  try {
    const { renewClasses } = await import('./subjects');
    for (const id of due) await renewClasses(userId, id);
  } catch (error) {
    console.error('Failed to sync sessions', error);
  }
}

const ofSubjects = (conflicts: SyncConflict[]) =>
  conflicts.filter(({ table }) => table === 'academic_subjects');

/** On every page, since a conflict may be decided on any. */
export function useDueClasses() {
  const online = useOfflineStore((state) => state.online);
  useEffect(() => {
    if (online) void whenPageIdle().then(renewDueClasses);
  }, [online]);
  useEffect(
    () =>
      useOfflineStore.subscribe(({ conflicts }, before) => {
        // The choice may leave another schedule than the edit that queued the classes.
        for (const { op, serverRow } of ofSubjects([...before.conflicts, ...conflicts])) {
          const id = String(serverRow.id);
          if (!readDue(op.userId).includes(id)) noteClasses(op.userId, id);
        }
        const isDecided = ofSubjects(before.conflicts).some((one) => !conflicts.includes(one));
        if (isDecided) void renewDueClasses();
      }),
    [],
  );
}
