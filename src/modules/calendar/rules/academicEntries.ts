/*
 * Converts academic rows into calendar entries. A project with a due date becomes one entry, a
 * subject one entry for each weekly slot and week of its semester. Rows without usable dates give
 * no entries instead of failing. The results depend only on the arguments, and the rows are copied
 * rather than changed.
 */
import type { Row } from '@/core/data/database.types';
import { addDays, daysBetween, minuteOfDay, toDayKey } from '@/core/dates';
import { parseLocalDate, placeOf, weekdayOfSlot, weeklySlotsOf } from '@/modules/academic';
import { ACADEMIC, type CalendarEntry, endMinuteOf, startFields } from './entry';
import { MAX_ENTRIES } from './ownEntries';

type Subject = Row<'academic_subjects'>;

export interface AcademicRows {
  projects: readonly Row<'academic_projects'>[];
  subjects: readonly Subject[];
  semesters: readonly Row<'academic_semesters'>[];
  sessions: readonly Row<'academic_class_sessions'>[];
}

interface Labels {
  exam: string;
  assignment: string;
  class: string;
}

/** Deadlines, then classes. */
export const academicEntries = (rows: AcademicRows, labels: Labels) => [
  ...deadlines(rows, labels),
  ...rows.subjects.flatMap((subject) => classes(subject, rows, labels.class)),
];

function deadlines({ projects, subjects }: AcademicRows, labels: Labels) {
  // Returning an empty array makes flatMap drop a project without a usable due date.
  return projects.flatMap((project): CalendarEntry | [] => {
    const due = parseLocalDate(project.due_date);
    if (!due) return [];
    const isExam = project.type === 'exam';
    const label = isExam ? labels.exam : labels.assignment;
    const subject = subjects.find(({ id }) => id === project.subject_id);
    // The row is spread first, so the fields below replace its own, such as title and color.
    return {
      ...project,
      original_id: project.id,
      row: project,
      original_type: 'academic_project',
      type: 'event',
      title: `[${label}] ${project.title}`,
      date: toDayKey(due),
      ...startFields(minuteOfDay(project.due_time)),
      end_time: project.end_time?.slice(0, 5) ?? '',
      endMinute: endMinuteOf(project.end_time),
      is_all_day: !project.due_time,
      calendar: label,
      calendar_id: ACADEMIC,
      color: project.color || subject?.color || (isExam ? 'bg-error' : 'bg-purple-600'),
      icon: isExam ? 'fact_check' : 'assignment',
      description: project.details ?? '',
      isAcademic: true,
    };
  });
}

function classes(subject: Subject, { semesters, sessions }: AcademicRows, label: string) {
  // An archived semester is treated as missing, so its subjects give no classes.
  const semester = semesters.find((one) => one.id === subject.semester_id && !one.is_archived);
  const [from, to] = [parseLocalDate(semester?.start_date), parseLocalDate(semester?.end_date)];
  if (!from || !to) return [];

  // A dated session holds an instant instead of a clock time.
  const weekly = sessions.filter(({ start_time }) => minuteOfDay(start_time) !== undefined);
  return weeklySlotsOf(subject, weekly).flatMap((slot, slotIndex) => {
    const weekday = weekdayOfSlot(slot);
    // The negated range also catches NaN, for which both comparisons are false.
    if (!(weekday >= 0 && weekday <= 6)) return [];
    // The first such weekday on or after the start. From Friday 2025-02-28 to a Wednesday: (3 - 5
    // + 7) % 7 = 5 days, so 2025-03-05.
    const first = addDays(from, (weekday - from.getDay() + 7) % 7);
    // Both ends count: from 2025-03-05 to 2025-03-12 are 7 days, so 7 / 7 + 1 = 2 classes. A first
    // day past the end gives 0 or less, which Array.from turns into an empty list.
    const length = Math.min(Math.floor(daysBetween(first, to) / 7) + 1, MAX_ENTRIES);
    const start = minuteOfDay(slot.startTime);
    const location = placeOf(slot);
    return Array.from(
      { length },
      (_, week): CalendarEntry => ({
        ...subject,
        id: `class-${subject.id}-${slotIndex}-${week}`,
        original_id: subject.id,
        original_type: 'academic_class',
        type: 'event',
        title: subject.name,
        date: toDayKey(addDays(first, week * 7)),
        ...(start === undefined ? { time: '', ampm: '' } : startFields(start)),
        end_time: slot.endTime ?? '',
        endMinute: endMinuteOf(slot.endTime),
        calendar: label,
        calendar_id: ACADEMIC,
        color: subject.color || 'bg-primary',
        icon: 'school',
        description: location || subject.professor || '',
        location,
        classroom: slot.classroom,
        isAcademic: true,
        isClass: true,
      }),
    );
  });
}
