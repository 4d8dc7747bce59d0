import { defineQuery, queryClient, useUserMutation, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import type { NewRow, RowEdit } from '@/core/data/ownRows';
import { oldestFirst } from '@/core/lists';
import { type ScheduleSlot, storedSlots, weeklySlotsOf } from '../rules/schedule';
import { dueOf, noteClasses, whenDue } from './dueClasses';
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

async function syncClassSessions(userId: string, subject: StoredSubject) {
  const semester = cachedSemester(subject.semester_id);
  const isDated = semester?.start_date && semester.end_date;
  if (!isDated && storedSlots(subject.schedule).length > 0) return;
  await sessionRows.removeWhere(userId, { subject_id: subject.id });
  await sessionRows.insertMany(userId, sessionsOf(subject));
}

function startReminders(subject: StoredSubject) {
  if (!isInArchive(subject)) void scheduleClassReminders(subject);
}

/** The subject is already saved, so a failure here must not throw. */
async function startClasses(userId: string, subject: StoredSubject) {
  await whenDue(userId, subject.id, () => syncClassSessions(userId, subject)).catch((error) =>
    console.error('Failed to sync sessions', error),
  );
  startReminders(subject);
}

/** Makes the classes of a subject's schedule as the server has it. */
export const renewClasses = (userId: string, id: string) =>
  whenDue(userId, id, async () => {
    await queryClient.ensureQueryData(semestersQuery());
    const read = () => queryClient.fetchQuery({ ...subjectsQuery(), staleTime: 0 });
    const stored = await endingReminders(userId, [id], read, dueOf(userId, id));
    const subject = stored.find((row) => row.id === id);
    if (!subject) return;
    await syncClassSessions(userId, subject);
    startReminders(subject);
  });

export const useAddSubject = () =>
  useUserMutation(
    async (userId, row: NewRow<'academic_subjects'> & { id: string }) => {
      noteClasses(userId, row);
      await startClasses(userId, await subjectRows.add(userId, row));
    },
    { refreshes: ['calendar_events'] },
  );

/** The first run's subject has no reminder, so it needs no class sessions yet. */
export const useAddFirstSubject = () =>
  useUserMutation(subjectRows.add, { refreshes: ['calendar_events'] });

export const useUpdateSubject = () =>
  useUserMutation(
    async (userId, edit: RowEdit<'academic_subjects'>) => {
      const cached = () => cachedSubjects().find(({ id }) => id === edit.id);
      noteClasses(userId, { ...cached(), ...edit });
      await endingReminders(userId, [edit.id], () => subjectRows.update(userId, edit));
      const subject = cached();
      if (subject) await startClasses(userId, subject);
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
