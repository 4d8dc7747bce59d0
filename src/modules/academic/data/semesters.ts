/*
 * Lists the semesters and gives the hooks that add, edit, archive, restore and delete them.
 * Reading the list can also delete: a semester that looks expired is offered to the database,
 * which decides, and it leaves the list only if it is really gone. Both ways of deletion must find
 * the semester's subjects beforehand, since their files are stored apart from the rows.
 */
import { defineQuery, must, refresh, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { oldestFirst } from '@/core/lists';
import { useOfflineStore } from '@/core/offline';
import { settlePreferences, usePreferencesStore } from '@/core/preferences';
import { isDueForPurge, NEW_SEMESTER } from '../rules/semesters';
import { listFilesOfSubjects, removeFiles, removeFilesOfSubjects } from './files';
import { isOnline, semesterRows, subjectRows } from './tables';

export type Semester = Row<'academic_semesters'>;

/** What goes with a semester when it is deleted. */
const CONTENTS = [
  'academic_subjects',
  'academic_projects',
  'academic_grades',
  'academic_resources',
  'calendar_events',
];

/**
 * Asks the server when online, and uses the cached subjects when offline or when that request
 * fails. An empty answer from the server counts as an answer and doesn't lead to the cache.
 */
async function subjectIdsOf(userId: string, semesterId: string) {
  const stored = isOnline()
    ? await subjectRows.list(userId, (query) => query.eq('semester_id', semesterId)).catch(() => {})
    : undefined;
  const isContained = (subject: Row<'academic_subjects'>) => subject.semester_id === semesterId;
  return (stored ?? subjectRows.cached().filter(isContained)).map(({ id }) => id);
}

/** Resolves with whether the semester is gone. Only the database's clock decides that its time is over. */
async function purge(userId: string, { id }: Semester) {
  try {
    // The files are listed while the subjects still exist, but removed only after the database has
    // confirmed the deletion. If it refuses, they stay.
    const files = await listFilesOfSubjects(userId, await subjectIdsOf(userId, id));
    await settlePreferences();
    const isGone = await must(db.rpc('delete_expired_semester', { p_id: id }));
    if (!isGone) return false;
    await removeFiles(files);
    // The credits that were passed in it now count as approved before.
    const { userId: present, fetchPreferences } = usePreferencesStore.getState();
    // The signed-in user may have changed during the requests above, and then these preferences
    // belong to someone else.
    if (present === userId) await fetchPreferences(userId);
    // The semester list isn't among these, because the query that is running leaves the semester
    // out of its own result.
    refresh(CONTENTS);
    return true;
  } catch (error) {
    // A failure only keeps the semester in the list; the next fetch tries again.
    console.error('An expired semester could not be deleted:', error);
    return false;
  }
}

const semestersQuery = defineQuery('academic_semesters', async (userId) => {
  // A queued write may be the one that takes a semester out of the archive.
  const isWaiting = () => useOfflineStore.getState().pending > 0;
  // Looked at before and after the request: a write that arrived in between leaves no trace
  // afterwards, though the list may have been read before it. In either case nothing is purged
  // this time.
  const wasWaiting = isWaiting();
  const semesters = await semesterRows.list(userId);
  if (wasWaiting || isWaiting()) return semesters;

  const kept: Semester[] = [];
  for (const semester of semesters) {
    // The device's clock only picks the candidates, which saves a request for every other
    // semester.
    const isGone = isDueForPurge(semester, Date.now()) && (await purge(userId, semester));
    if (!isGone) kept.push(semester);
  }
  return kept;
});

export const useSemestersQuery = (enabled?: () => boolean) =>
  useUserQuery(semestersQuery(), { select: oldestFirst<Semester>, enabled });

type NewSemester = Pick<Semester, 'id' | 'name' | 'start_date' | 'end_date'> & { color?: string };

/**
 * What the form gives overrides the defaults of `NEW_SEMESTER`, such as the colour if one is
 * passed.
 */
export const useAddSemester = () =>
  useUserMutation((userId, semester: NewSemester) =>
    semesterRows.add(userId, { ...NEW_SEMESTER, ...semester }),
  );

export const useUpdateSemester = () =>
  useUserMutation(semesterRows.update, { refreshes: ['calendar_events'] });

export const useArchiveSemester = () =>
  useUserMutation(
    (userId, id: string) => {
      // Taken when the user archives, so a write that waits in the queue still carries this time
      // and not that of its arrival.
      const archived_at = new Date().toISOString();
      return semesterRows.update(userId, { id, is_archived: true, archived_at });
    },
    { refreshes: ['calendar_events'] },
  );

export const useRestoreSemester = () =>
  useUserMutation(
    (userId, id: string) =>
      semesterRows.update(userId, { id, is_archived: false, archived_at: null }),
    { refreshes: ['calendar_events'] },
  );

export const useDeleteSemester = () =>
  useUserMutation(
    async (userId, id: string) => {
      // This has to come before the row's deletion, after which the subjects could no longer be
      // found by their semester.
      await removeFilesOfSubjects(userId, await subjectIdsOf(userId, id));
      await semesterRows.remove(userId, id);
    },
    { refreshes: CONTENTS },
  );
