import { defineQuery, refresh, useUserMutation, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import { oldestFirst } from '@/core/lists';
import { useOfflineStore } from '@/core/offline';
import { isDueForPurge, NEW_SEMESTER } from '../rules/semesters';
import { removeFilesOfSubjects } from './files';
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

async function subjectIdsOf(userId: string, semesterId: string) {
  const stored = isOnline()
    ? await subjectRows.list(userId, (query) => query.eq('semester_id', semesterId)).catch(() => {})
    : undefined;
  const isContained = (subject: Row<'academic_subjects'>) => subject.semester_id === semesterId;
  return (stored ?? subjectRows.cached().filter(isContained)).map(({ id }) => id);
}

async function purge(userId: string, { id }: Semester) {
  try {
    await removeFilesOfSubjects(userId, await subjectIdsOf(userId, id));
    // Not `semesterRows`: changing the cached list would restart the read that is purging.
    await ownRows('academic_semesters').remove(userId, id);
    refresh(CONTENTS);
  } catch (error) {
    console.error('An expired semester could not be deleted:', error);
  }
}

const semestersQuery = defineQuery('academic_semesters', async (userId) => {
  // A queued write may be the one that takes a semester out of the archive.
  const isWaiting = () => useOfflineStore.getState().pending > 0;
  const wasWaiting = isWaiting();
  const semesters = await semesterRows.list(userId);
  if (wasWaiting || isWaiting()) return semesters;

  const expired = semesters.filter((semester) => isDueForPurge(semester, Date.now()));
  for (const semester of expired) await purge(userId, semester);
  return semesters.filter((semester) => !expired.includes(semester));
});

export const useSemestersQuery = (enabled?: () => boolean) =>
  useUserQuery(semestersQuery(), { select: oldestFirst<Semester>, enabled });

type NewSemester = Pick<Semester, 'id' | 'name' | 'start_date' | 'end_date'> & { color?: string };

export const useAddSemester = () =>
  useUserMutation((userId, semester: NewSemester) =>
    semesterRows.add(userId, { ...NEW_SEMESTER, ...semester }),
  );

export const useUpdateSemester = () =>
  useUserMutation(semesterRows.update, { refreshes: ['calendar_events'] });

export const useArchiveSemester = () =>
  useUserMutation(
    (userId, id: string) => {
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
      await removeFilesOfSubjects(userId, await subjectIdsOf(userId, id));
      await semesterRows.remove(userId, id);
    },
    { refreshes: CONTENTS },
  );
