import { queryClient } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { NotificationService } from '@/core/notices/deviceNotifications';
import { fetchText } from '@/core/texts';
import { within } from '@/core/within';
import {
  type ClassSession,
  generateClassSessions,
  placeOf,
  reminderIdOf,
  storedSlots,
} from '../rules/schedule';
import { isOnline, semesterRows, sessionRows, subjectRows } from './tables';

/** Neither a save nor a reminder can wait long for what is read first. */
const PATIENCE_MS = 3000;

type Semester = Row<'academic_semesters'>;
type Subject = Row<'academic_subjects'>;
/** What decides on a subject's classes and their reminders. */
export type Schedule = Pick<Subject, 'id' | 'semester_id' | 'schedule' | 'notification_minutes'>;

export const cachedSubjects = () =>
  queryClient.getQueryData<Subject[]>(['academic_subjects']) ?? [];

const cachedSemesters = () => queryClient.getQueryData<Semester[]>(['academic_semesters']);

export const cachedSemester = (id: string | null) =>
  cachedSemesters()?.find((row) => row.id === id);

export function sessionsOf(subject: Schedule, semester = cachedSemester(subject.semester_id)) {
  return generateClassSessions(
    subject.id,
    semester?.start_date,
    semester?.end_date,
    storedSlots(subject.schedule),
    subject.notification_minutes,
  );
}

export const isInArchive = (subject: Subject) =>
  Boolean(cachedSemester(subject.semester_id)?.is_archived);

function leadTime(minutes: number) {
  if (minutes < 60) return fetchText('academicPage.reminder.minutes', { n: minutes });
  if (minutes === 60) return fetchText('academicPage.reminder.hour');
  return fetchText(`academicPage.reminder.${minutes === 120 ? 'twoHours' : 'day'}`);
}

/** As the server has them now, or at least the cache. */
const readNow = async <Stored>(read: () => Promise<Stored[]>, cached: Stored[] = []) =>
  (isOnline() && (await within(PATIENCE_MS, read()))) || cached;

/**
 * Another page or device may have changed the subjects, and can't reach the reminders of this page. So each makes the
 * later ones anew.
 */
async function isStillDue(subject: Subject, { start_time }: ClassSession): Promise<boolean> {
  const { id, user_id, notification_minutes } = subject;
  const [subjects, semesters] = await Promise.all([
    readNow(() => subjectRows.list(user_id), cachedSubjects()),
    readNow(() => semesterRows.list(user_id), cachedSemesters()),
  ]);
  const meets = (row: Subject) => {
    const semester = semesters.find((one) => one.id === row.semester_id);
    return (
      !semester?.is_archived &&
      row.notification_minutes === notification_minutes &&
      sessionsOf(row, semester).some((session) => session.start_time === start_time)
    );
  };
  // Of those that start together, the one that was saved last has the reminder.
  const savedAt = (row: Subject) => Date.parse(row.updated_at ?? row.created_at);
  for (const row of subjects.toSorted((a, b) => savedAt(a) - savedAt(b))) {
    await scheduleClassReminders(row);
  }
  if (subjects.some((row) => row.id === id && meets(row))) return true;
  // They had one reminder together.
  const other = subjects.find(meets);
  const session = other && sessionsOf(other).find((one) => one.start_time === start_time);
  if (session) await remind(other, session, new Date(Date.now() + 1000));
  return false;
}

async function remind(subject: Subject, session: ClassSession, at: Date) {
  const place = placeOf(session);
  const title = await fetchText('academicPage.reminder.title');
  const body = await fetchText('academicPage.reminder.body', {
    subject: place ? `${subject.name} (${place})` : subject.name,
    lead: await leadTime(subject.notification_minutes ?? 0),
  });
  await NotificationService.scheduleAt(
    at,
    title,
    body,
    reminderIdOf(session),
    `class-${subject.id}`,
    () => isStillDue(subject, session),
  );
}

export async function scheduleClassReminders(subject: Subject) {
  const minutes = subject.notification_minutes;
  if (!minutes || isInArchive(subject)) return;
  for (const session of sessionsOf(subject)) {
    const at = new Date(Date.parse(session.start_time) - minutes * 60_000);
    if (at.getTime() > Date.now()) await remind(subject, session, at);
  }
}

/** The stored sessions, or without a connection those that the cached schedules give. */
async function remindedSessions(userId: string, subjects: Schedule[]): Promise<ClassSession[]> {
  const now = new Date().toISOString();
  const expected = subjects
    .filter((subject) => subject.notification_minutes)
    .flatMap((subject) => sessionsOf(subject))
    .filter((session) => session.start_time > now);
  if (!isOnline()) return expected;
  const stored = await within(
    PATIENCE_MS,
    sessionRows.list(userId, (query) => query.gt('notification_minutes', 0).gt('start_time', now)),
  );
  return [...(stored ?? []), ...expected];
}

/**
 * Runs a change that ends these subjects' classes, and then cancels their reminders, except those
 * that another subject shares. `earlier` are states of the subjects that the cache has no more.
 */
export async function endingReminders<Result>(
  userId: string,
  subjectIds: readonly string[],
  change: () => Promise<Result>,
  earlier: readonly Schedule[] = [],
): Promise<Result> {
  const subjects: Schedule[] = [...cachedSubjects(), ...earlier];
  const isReminded = (row: Schedule) => row.notification_minutes && subjectIds.includes(row.id);
  if (!subjects.some(isReminded)) return change();

  const archived = cachedSubjects().filter(isInArchive);
  // The change doesn't wait for this read: the page may be closed before it has answered.
  const reading = remindedSessions(userId, subjects);
  const result = await change();
  const sessions = await reading;

  const isEnding = ({ subject_id }: ClassSession) => subjectIds.includes(subject_id);
  const isArchived = ({ subject_id }: ClassSession) => archived.some(({ id }) => id === subject_id);
  const shared = new Set(
    sessions.filter((session) => !isEnding(session) && !isArchived(session)).map(reminderIdOf),
  );
  const ending = new Set(sessions.filter(isEnding).map(reminderIdOf));
  await NotificationService.cancelIds([...ending].filter((id) => !shared.has(id)));
  // A shared one names the subject that was saved last, which may be the one that has gone.
  const isSharing = (row: Subject) =>
    !subjectIds.includes(row.id) && sessionsOf(row).some((one) => ending.has(reminderIdOf(one)));
  for (const subject of cachedSubjects().filter(isSharing)) await scheduleClassReminders(subject);
  return result;
}
