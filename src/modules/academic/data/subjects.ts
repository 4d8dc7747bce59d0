/*
 * Loads the subjects with their weekly schedule and keeps the dated class sessions in the database
 * in step with them. Reading combines each subject's row with its weekly sessions. Adding or
 * editing first saves the subject, which also updates the cached list, and then `storeClasses`
 * derives the dated classes from that cached row.
 */
import { defineQuery, must, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import type { Json, Row } from '@/core/data/database.types';
import type { NewRow, RowEdit } from '@/core/data/ownRows';
import { oldestFirst } from '@/core/lists';
import { classesOf, type ScheduleSlot, storedSlots, weeklySlotsOf } from '../rules/schedule';
import { removeFilesOfSubjects } from './files';
import { isOnline, semesterRows, sessionRows, subjectRows } from './tables';

type StoredSubject = Row<'academic_subjects'>;
export type Subject = Omit<StoredSubject, 'schedule'> & { schedule: ScheduleSlot[] };

const subjectsQuery = defineQuery('academic_subjects', async (userId): Promise<StoredSubject[]> => {
  // Both lists load side by side. If the sessions fail, the subjects are still shown, with what
  // `weeklySlotsOf` finds without them. The filter leaves out sessions whose `day_of_week` is
  // null.
  const [subjects, weeklySessions] = await Promise.all([
    subjectRows.list(userId),
    sessionRows.list(userId, (query) => query.gte('day_of_week', 0)).catch(() => []),
  ]);
  return subjects.map((row) => ({ ...row, schedule: weeklySlotsOf(row, weeklySessions) }));
});

/**
 * `schedule` is untyped JSON in the row; `storedSlots` reads it into the slots that the rest of
 * the module uses.
 */
const shown = (rows: StoredSubject[]): Subject[] =>
  oldestFirst(rows).map((row) => ({ ...row, schedule: storedSlots(row.schedule) }));

export const useSubjectsQuery = (enabled?: () => boolean) =>
  useUserQuery(subjectsQuery(), { select: shown, enabled });

/**
 * Stores the dated classes of a subject that was just saved. Only the console counts them, so a save without
 * a connection leaves them to the next one, and a failure is nothing to tell the user.
 */
async function storeClasses(id: string) {
  // Reads the row from the cache, so this must run after the save has put it there. A subject that
  // isn't cached is skipped.
  const subject = subjectRows.cached().find((row) => row.id === id);
  if (!subject || !isOnline()) return;
  const semester = semesterRows.cached().find((row) => row.id === subject.semester_id);
  const isDated = semester?.start_date && semester.end_date;
  // Slots without both semester dates can't be turned into dated classes, so the stored ones are
  // left as they are. An empty schedule goes on even without dates, so that clearing it reaches
  // the database.
  if (!isDated && storedSlots(subject.schedule).length > 0) return;
  // Replaces the subject's sessions as a whole. A null `updated_at` becomes undefined, which
  // leaves `p_version` out of the request.
  const request = db.rpc('replace_class_sessions', {
    p_subject_id: id,
    p_sessions: classesOf(subject, semester) as object[] as Json[],
    p_version: subject.updated_at ?? undefined,
  });
  // The subject is already saved here, so a failure is logged and the mutation still succeeds.
  await must(request).catch((error) => console.error('Failed to sync sessions', error));
}

export const useAddSubject = () =>
  useUserMutation(
    async (userId, row: NewRow<'academic_subjects'> & { id: string }) => {
      await subjectRows.add(userId, row);
      await storeClasses(row.id);
    },
    { refreshes: ['calendar_events'] },
  );

/** The first run's subject gets its class sessions when it is edited. */
export const useAddFirstSubject = () =>
  useUserMutation(subjectRows.add, { refreshes: ['calendar_events'] });

export const useUpdateSubject = () =>
  useUserMutation(
    async (userId, edit: RowEdit<'academic_subjects'>) => {
      // Awaited first, because `storeClasses` works from the row that this puts into the cache.
      await subjectRows.update(userId, edit);
      await storeClasses(edit.id);
    },
    { refreshes: ['calendar_events'] },
  );

export const useDeleteSubject = () =>
  useUserMutation(
    async (userId, id: string) => {
      // If the files can't be removed, the subject stays and the deletion can be repeated.
      await removeFilesOfSubjects(userId, [id]);
      await subjectRows.remove(userId, id);
    },
    {
      refreshes: ['academic_projects', 'academic_grades', 'academic_resources', 'calendar_events'],
    },
  );
