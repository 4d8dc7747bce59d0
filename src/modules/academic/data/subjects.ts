import { getCurrentUserId } from '@/core/auth/session';
import { defineQuery, must, queryClient, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import type { Json, Row } from '@/core/data/database.types';
import type { NewRow, RowEdit } from '@/core/data/ownRows';
import { oldestFirst } from '@/core/lists';
import { type ScheduleSlot, storedSlots, weeklySlotsOf } from '../rules/schedule';
import { dueOf, noteClasses, readDue, whenSent } from './dueClasses';
import { removeFilesOfSubjects } from './files';
import {
  cachedSemester,
  cachedSubjects,
  endingReminders,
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

async function syncClassSessions(subject: StoredSubject): Promise<boolean> {
  const semester = cachedSemester(subject.semester_id);
  const isDated = semester?.start_date && semester.end_date;
  if (!isDated && storedSlots(subject.schedule).length > 0) return true;
  const request = db.rpc('replace_class_sessions', {
    p_subject_id: subject.id,
    p_sessions: sessionsOf(subject) as object[] as Json[],
    p_version: subject.updated_at ?? undefined,
  });
  return must(request);
}

const tellFailure = (error: unknown) => console.error('Failed to sync sessions', error);

/** The subject is already saved, so a failure here must not throw. */
async function startClasses(userId: string, subject: StoredSubject) {
  await whenSent(userId, subject.id, () => syncClassSessions(subject)).catch(tellFailure);
  void scheduleClassReminders(subject);
}

/** Makes the classes of a subject's schedule as the server has it. */
const renewClasses = (userId: string, id: string) =>
  whenSent(userId, id, async () => {
    await queryClient.fetchQuery({ ...semestersQuery(), staleTime: 0 });
    const read = () => queryClient.fetchQuery({ ...subjectsQuery(), staleTime: 0 });
    const stored = await endingReminders(userId, [id], read, dueOf(userId, id));
    const subject = stored.find((row) => row.id === id);
    // Somebody else, who may be signed in by now, can't read it.
    if (!subject) return userId === getCurrentUserId();
    void scheduleClassReminders(subject);
    return syncClassSessions(subject);
  });

export async function renewDueClasses() {
  const userId = getCurrentUserId();
  for (const id of new Set(readDue(userId).map((subject) => subject.id))) {
    await renewClasses(userId, id).catch(tellFailure);
  }
}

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
