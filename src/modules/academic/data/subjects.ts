import { getCurrentUserId } from '@/core/auth/session';
import { defineQuery, queryClient, useUserMutation, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import type { NewRow, RowEdit } from '@/core/data/ownRows';
import { oldestFirst } from '@/core/lists';
import { useOfflineStore } from '@/core/offline';
import { drainQueue } from '@/core/offline/drainQueue';
import { type ScheduleSlot, storedSlots, weeklySlotsOf } from '../rules/schedule';
import { removeFilesOfSubjects } from './files';
import {
  cachedSemester,
  cachedSubjects,
  endingReminders,
  isInArchive,
  scheduleClassReminders,
  sessionsOf,
} from './reminders';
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
  if (!isDated && storedSlots(subject.schedule).length > 0) return;
  try {
    await sessionRows.removeWhere(userId, { subject_id: subject.id });
    await sessionRows.insertMany(userId, sessionsOf(subject));
  } catch (error) {
    console.error('Failed to sync sessions', error);
  }
}

async function startClasses(userId: string, subject: StoredSubject) {
  await syncClassSessions(userId, subject);
  if (!isInArchive(subject)) void scheduleClassReminders(subject);
}

async function renewClasses(id: string) {
  try {
    await drainQueue('academic_');
    const read = () => queryClient.fetchQuery({ ...subjectsQuery(), staleTime: 0 });
    const stored = await endingReminders(getCurrentUserId(), [id], read);
    const subject = stored.find((row) => row.id === id);
    if (subject) await startClasses(subject.user_id, subject);
  } catch (error) {
    console.error('Failed to sync sessions', error);
  }
}

// The choice in a conflict may leave a subject with another schedule than the edit that queued its classes.
useOfflineStore.subscribe(({ conflicts }, before) => {
  for (const one of before.conflicts) {
    if (one.table === 'academic_subjects' && !conflicts.includes(one)) {
      void renewClasses(String(one.serverRow.id));
    }
  }
});

export const useAddSubject = () =>
  useUserMutation(
    async (userId, row: NewRow<'academic_subjects'> & { id: string }) =>
      startClasses(userId, await subjectRows.add(userId, row)),
    { refreshes: ['calendar_events'] },
  );

/** The first run's subject has no reminder, so it needs no class sessions yet. */
export const useAddFirstSubject = () =>
  useUserMutation(subjectRows.add, { refreshes: ['calendar_events'] });

export const useUpdateSubject = () =>
  useUserMutation(
    async (userId, edit: RowEdit<'academic_subjects'>) => {
      await endingReminders(userId, [edit.id], () => subjectRows.update(userId, edit));
      const subject = cachedSubjects().find(({ id }) => id === edit.id);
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
