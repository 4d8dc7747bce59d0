import type { Row } from '@/core/data/database.types';
import { addDays, daysBetween, minuteOfDay, parseDay, toDayKey } from '@/core/dates';
import { ACADEMIC, type CalendarEntry, startFields } from './entry';
import { MAX_ENTRIES } from './ownEntries';

type Subject = Row<'academic_subjects'>;
type ClassSession = Row<'academic_class_sessions'>;

export interface AcademicRows {
  projects: readonly Row<'academic_projects'>[];
  subjects: readonly Subject[];
  semesters: readonly Row<'academic_semesters'>[];
  sessions: readonly ClassSession[];
}

interface Labels {
  exam: string;
  assignment: string;
  class: string;
}

/** A weekly class. `day` counts from Sunday. */
interface Slot {
  day?: number | string | null;
  startTime?: string;
  endTime?: string;
  location?: string;
  classroom?: string;
}

/** Deadlines, then classes. */
export const academicEntries = (rows: AcademicRows, labels: Labels) => [
  ...deadlines(rows, labels),
  ...rows.subjects.flatMap((subject) => classes(subject, rows, labels.class)),
];

function deadlines({ projects, subjects }: AcademicRows, labels: Labels) {
  return projects.flatMap((project): CalendarEntry | [] => {
    const due = parseDay(project.due_date);
    if (!due) return [];
    const isExam = project.type === 'exam';
    const label = isExam ? labels.exam : labels.assignment;
    const subject = subjects.find(({ id }) => id === project.subject_id);
    return {
      ...project,
      original_id: project.id,
      original_type: 'academic_project',
      type: 'event',
      title: `[${label}] ${project.title}`,
      date: toDayKey(due),
      ...startFields(minuteOfDay(project.due_time)),
      end_time: project.end_time?.slice(0, 5) ?? '',
      endMinute: minuteOfDay(project.end_time),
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

/** Sessions stand in for a missing timetable, but not the dated ones, which have no weekday. */
function slotsOf({ id, schedule }: Subject, sessions: readonly ClassSession[]): (Slot | null)[] {
  if (Array.isArray(schedule) && schedule.length > 0) return schedule as (Slot | null)[];
  const slots = new Map<string, Slot>();
  for (const { subject_id, day_of_week: day, start_time, end_time, classroom } of sessions) {
    if (subject_id !== id || minuteOfDay(start_time) === undefined) continue;
    const [startTime, endTime] = [start_time.slice(0, 5), end_time?.slice(0, 5)];
    const key = `${day} ${startTime} ${endTime}`;
    if (!slots.has(key)) slots.set(key, { day, startTime, endTime, classroom: classroom ?? '' });
  }
  return [...slots.values()];
}

function classes(subject: Subject, { semesters, sessions }: AcademicRows, label: string) {
  const semester = semesters.find((one) => one.id === subject.semester_id && !one.is_archived);
  const [from, to] = [parseDay(semester?.start_date), parseDay(semester?.end_date)];
  if (!from || !to) return [];

  return slotsOf(subject, sessions).flatMap((slot, slotIndex) => {
    const weekday = Number.parseInt(String(slot?.day), 10);
    if (!slot || !(weekday >= 0 && weekday <= 6)) return [];
    const first = addDays(from, (weekday - from.getDay() + 7) % 7);
    const length = Math.min(Math.floor(daysBetween(first, to) / 7) + 1, MAX_ENTRIES);
    const start = minuteOfDay(slot.startTime);
    const location = slot.location || slot.classroom || '';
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
        endMinute: minuteOfDay(slot.endTime),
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
