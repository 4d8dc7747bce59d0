import { queryClient } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { toDayKey } from '@/core/dates';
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
import { isOnline, sessionRows, subjectRows } from './tables';

/** Neither a save nor a reminder can wait long for what is read first. */
const PATIENCE_MS = 3000;

type Semester = Row<'academic_semesters'>;
type Subject = Row<'academic_subjects'>;
/** What decides on a subject's classes and their reminders. */
export type Schedule = Pick<Subject, 'id' | 'semester_id' | 'schedule' | 'notification_minutes'>;

export const cachedSubjects = () =>
  queryClient.getQueryData<Subject[]>(['academic_subjects']) ?? [];

export const cachedSemester = (id: string | null) =>
  queryClient.getQueryData<Semester[]>(['academic_semesters'])?.find((row) => row.id === id);

export function sessionsOf(subject: Schedule) {
  const semester = cachedSemester(subject.semester_id);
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

/**
 * Another page or device may have changed the subject, and can't reach the reminders of this page. Those of the present
 * schedule take the place of one that is out of date.
 */
async function isStillDue(subject: Subject, { start_time }: ClassSession): Promise<boolean> {
  const { id, user_id, notification_minutes } = subject;
  const reading = isOnline() && subjectRows.list(user_id, (query) => query.eq('id', id));
  const stored = reading ? await within(PATIENCE_MS, reading) : null;
  const known = stored ?? (cachedSubjects().length > 0 ? cachedSubjects() : [subject]);
  const now = known.find((row) => row.id === id);
  if (!now || isInArchive(now)) return false;
  const day = toDayKey(new Date(start_time));
  const classes = generateClassSessions(id, day, day, storedSlots(now.schedule), null);
  const isDue =
    now.notification_minutes === notification_minutes &&
    classes.some((session) => session.start_time === start_time);
  if (!isDue) void scheduleClassReminders(now);
  return isDue;
}

export async function scheduleClassReminders(subject: Subject) {
  const minutes = subject.notification_minutes;
  if (!minutes) return;
  const title = await fetchText('academicPage.reminder.title');
  const lead = await leadTime(minutes);
  for (const session of sessionsOf(subject)) {
    const at = new Date(Date.parse(session.start_time) - minutes * 60_000);
    if (at.getTime() <= Date.now()) continue;
    const place = placeOf(session);
    const body = await fetchText('academicPage.reminder.body', {
      subject: place ? `${subject.name} (${place})` : subject.name,
      lead,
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
}

/** The stored sessions, or without a connection those that the cached schedules give. */
async function remindedSessions(userId: string, subjects: Schedule[]): Promise<ClassSession[]> {
  const now = new Date().toISOString();
  const expected = subjects
    .filter((subject) => subject.notification_minutes)
    .flatMap(sessionsOf)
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
  for (const subject of cachedSubjects().filter(isSharing)) {
    if (!isInArchive(subject)) await scheduleClassReminders(subject);
  }
  return result;
}
