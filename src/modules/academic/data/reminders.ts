import { useEffect } from 'react';
import { readLocalJson, writeLocal } from '@/core/device/localValues';
import { NotificationService } from '@/core/notices/deviceNotifications';
import { isAndroidApp } from '@/core/platform';
import { fetchText } from '@/core/texts';
import { classesOf, placeOf, reminderIdOf } from '../rules/schedule';
import { hasSubjectWithReminder, SCHEDULED_KEY } from './remindersNeeded';
import { type Semester, useSemestersQuery } from './semesters';
import { type Subject, useSubjectsQuery } from './subjects';

/** The text of each scheduled reminder, by its id. */
type Scheduled = Record<string, string>;

const scheduledByPage: Scheduled = {};

/** A phone still has its reminders when the application starts again; a browser's end with the page. */
const readScheduled = () =>
  isAndroidApp() ? ((readLocalJson(SCHEDULED_KEY) ?? {}) as Scheduled) : scheduledByPage;

function leadTime(minutes: number) {
  if (minutes < 60) return fetchText('academicPage.reminder.minutes', { n: minutes });
  if (minutes === 60) return fetchText('academicPage.reminder.hour');
  return fetchText(`academicPage.reminder.${minutes === 120 ? 'twoHours' : 'day'}`);
}

/** By their ids. Classes that start together share one, which names the subject that was added last. */
async function remindersOf(subjects: Subject[], semesters: Semester[]) {
  const reminders = new Map<number, { at: Date; body: string; tag: string }>();
  for (const subject of subjects) {
    const minutes = subject.notification_minutes;
    const semester = semesters.find(({ id }) => id === subject.semester_id);
    if (!minutes || semester?.is_archived) continue;
    const lead = await leadTime(minutes);
    for (const session of classesOf(subject, semester)) {
      const place = placeOf(session);
      reminders.set(reminderIdOf(session), {
        at: new Date(Date.parse(session.start_time) - minutes * 60_000),
        body: await fetchText('academicPage.reminder.body', {
          subject: place ? `${subject.name} (${place})` : subject.name,
          lead,
        }),
        tag: `class-${subject.id}`,
      });
    }
  }
  return reminders;
}

async function schedule(subjects: Subject[], semesters: Semester[]) {
  const reminders = await remindersOf(subjects, semesters);
  const present = readScheduled();
  const outdated = Object.keys(present)
    .map(Number)
    .filter((id) => reminders.get(id)?.body !== present[id]);
  await NotificationService.cancelIds(outdated);
  for (const id of outdated) delete present[id];

  const title = await fetchText('academicPage.reminder.title');
  for (const [id, { at, body, tag }] of reminders) {
    if (id in present) continue;
    const isScheduled = (await NotificationService.scheduleAt(at, title, body, id, tag)) !== null;
    if (isScheduled) present[id] = body;
  }
  if (isAndroidApp()) writeLocal(SCHEDULED_KEY, JSON.stringify(present));
}

/** Whoever has no reminders needs no lists for them. */
const areNeeded = () => Object.keys(readScheduled()).length > 0 || hasSubjectWithReminder();

let latest = Promise.resolve();

/** Keeps the class reminders of this device as the subjects and semesters say, whoever changes them. */
export function useClassReminders() {
  const { data: subjects } = useSubjectsQuery(areNeeded);
  const { data: semesters } = useSemestersQuery(areNeeded);
  useEffect(() => {
    if (!subjects || !semesters) return;
    latest = latest
      .then(() => schedule(subjects, semesters))
      .catch((error) => console.error('Class reminders could not be scheduled:', error));
  }, [subjects, semesters]);
}
