import { defineQuery, queryClient, useUserMutation, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import type { NewRow, RowEdit } from '@/core/data/ownRows';
import { oldestFirst } from '@/core/lists';
import { drainQueue } from '@/core/offline/drainQueue';
import { exclusively } from '@/core/offline/locks';
import { type ScheduleSlot, storedSlots, weeklySlotsOf } from '../rules/schedule';
import { noteClasses, settleClasses } from './dueClasses';
import { removeFilesOfSubjects } from './files';
import {
  cachedSemester,
  cachedSubjects,
  endingReminders,
  isInArchive,
  scheduleClassReminders,
  sessionsOf,
} from './reminders';
import { semestersQuery } from './semesters';
import { sessionRows, subjectRows } from './tables';

type StoredSubject = Row<'academic_subjects'>;
export type Subject = Omit<StoredSubject, 'schedule'> & { schedule: ScheduleSlot[] };

const subjectsQuery = defineQuery('academic_subjects', async (userId): Promise<StoredSubject[]> => {
  const [subjects, weeklySessions] = await Promise.all([
    subjectRows.list(userId),
    sessionRows.list(userId, (query) => query.gte('day_of_week', 0)).catch(() => []),
  ]);
  return subjects.map((row) => ({ ...row, schedule: weeklySlotsOf(row, weeklySessions) }));
});

const shown = (rows: StoredSubject[]): Subject[] =>
  oldestFirst(rows).map((row) => ({ ...row, schedule: storedSlots(row.schedule) }));

export const useSubjectsQuery = () => useUserQuery(subjectsQuery(), { select: shown });

/** The subject is already saved, so a failure here must not throw. */
async function syncClassSessions(userId: string, subject: StoredSubject) {
  const semester = cachedSemester(subject.semester_id);
  const isDated = semester?.start_date && semester.end_date;
  try {
    if (isDated || storedSlots(subject.schedule).length === 0) {
      await sessionRows.removeWhere(userId, { subject_id: subject.id });
      await sessionRows.insertMany(userId, sessionsOf(subject));
    }
    settleClasses(userId, subject.id);
  } catch (error) {
    console.error('Failed to sync sessions', error);
  }
}

async function startClasses(userId: string, subject: StoredSubject) {
  await syncClassSessions(userId, subject);
  if (!isInArchive(subject)) void scheduleClassReminders(subject);
}

/** Two pages at once would double the classes, or end with those of an older schedule. */
const inTurn = (subjectId: string, work: () => Promise<void>) =>
  exclusively(`academic_classes_${subjectId}`, work);

/** Makes the classes of a subject's schedule as it is stored. */
export async function renewClasses(userId: string, id: string) {
  await drainQueue('academic_', { isAutomatic: true });
  await queryClient.ensureQueryData(semestersQuery());
  await inTurn(id, async () => {
    const read = () => queryClient.fetchQuery({ ...subjectsQuery(), staleTime: 0 });
    const stored = await endingReminders(userId, [id], read);
    const subject = stored.find((row) => row.id === id);
    if (subject) await startClasses(userId, subject);
    else settleClasses(userId, id);
  });
}

export const useAddSubject = () =>
  useUserMutation(
    async (userId, row: NewRow<'academic_subjects'> & { id: string }) => {
      noteClasses(userId, row.id);
      const subject = await subjectRows.add(userId, row);
      await inTurn(subject.id, () => startClasses(userId, subject));
    },
    { refreshes: ['calendar_events'] },
  );

/** The first run's subject has no reminder, so it needs no class sessions yet. */
export const useAddFirstSubject = () =>
  useUserMutation(subjectRows.add, { refreshes: ['calendar_events'] });

export const useUpdateSubject = () =>
  useUserMutation(
    async (userId, edit: RowEdit<'academic_subjects'>) => {
      noteClasses(userId, edit.id);
      await endingReminders(userId, [edit.id], () => subjectRows.update(userId, edit));
      const subject = cachedSubjects().find(({ id }) => id === edit.id);
      if (subject) await inTurn(subject.id, () => startClasses(userId, subject));
    },
    { refreshes: ['calendar_events'] },
  );

export const useDeleteSubject = () =>
  useUserMutation(
    async (userId, id: string) => {
      await removeFilesOfSubjects(userId, [id]);
      await endingReminders(userId, [id], () => subjectRows.remove(userId, id));
    },
    {
      refreshes: ['academic_projects', 'academic_grades', 'academic_resources', 'calendar_events'],
    },
  );
