// A subject's classes are made anew once the server has its schedule. Until then the device notes the subject, since the
// page may be closed, and since a queued change may be merged with another device's, or lose to it.

import type { RowEdit } from '@/core/data/ownRows';
import { readQueue } from '@/core/offline';
import { namedRowIds } from '@/core/offline/operation';
import { readLocalJson, writeLocalList } from '@/core/platform/localValues';
import type { Schedule } from './reminders';
import { dueKeyOf } from './useDueClasses';

export const readDue = (userId: string) => (readLocalJson(dueKeyOf(userId)) ?? []) as Schedule[];

/** The subjects as they were saved here, which tells what reminders the device has. */
export const dueOf = (userId: string, subjectId: string) =>
  readDue(userId).filter(({ id }) => id === subjectId);

export function noteClasses(
  userId: string,
  { id, semester_id, schedule, notification_minutes }: RowEdit<'academic_subjects'>,
) {
  const noted = { id, semester_id, schedule, notification_minutes };
  writeLocalList(dueKeyOf(userId), [...readDue(userId), noted]);
}

/** While the subject itself is queued, nobody knows what schedule the server will have. */
const isQueued = async (userId: string, subjectId: string) =>
  (await readQueue(userId)).flatMap(namedRowIds).includes(subjectId);

/** Runs `renew`, which gives whether the stored classes are right now. */
export async function whenSent(userId: string, subjectId: string, renew: () => Promise<boolean>) {
  const noted = dueOf(userId, subjectId).length;
  if ((await isQueued(userId, subjectId)) || !(await renew())) return;
  if (await isQueued(userId, subjectId)) return;
  // Those that were added since stay: the subject has been saved again.
  const since = dueOf(userId, subjectId).slice(noted);
  const others = readDue(userId).filter(({ id }) => id !== subjectId);
  writeLocalList(dueKeyOf(userId), [...others, ...since]);
}
