import { daysBetween, minuteOfDay } from '@/core/dates';
import { percentOf } from '@/core/numbers';
import { formatLocalDate, formatTime12h, parseLocalDate } from './dates';

export interface ProjectState {
  progress: number;
  status: string;
  is_completed: boolean;
}

type StoredState = { [Key in keyof ProjectState]?: ProjectState[Key] | null };

const PROGRESS_OF_STATUS: Partial<Record<string, number>> = { completed: 100, in_progress: 50 };

/** The three columns that say how far a project is, in agreement. */
export function stateAt(progress: number): ProjectState {
  const status = progress > 0 ? 'in_progress' : 'pending';
  return progress === 100
    ? { progress, status: 'completed', is_completed: true }
    : { progress, status, is_completed: false };
}

/** Fills in what a row leaves empty; stored values win. */
export function readState(row: StoredState): ProjectState {
  const progress = row.progress ?? PROGRESS_OF_STATUS[row.status ?? ''] ?? 0;
  const is_completed = row.is_completed ?? (progress === 100 || row.status === 'completed');
  const open = progress > 0 ? 'in_progress' : 'pending';
  return { progress, is_completed, status: row.status || (is_completed ? 'completed' : open) };
}

type Progress = Pick<ProjectState, 'progress' | 'is_completed'>;

export const isCompleted = (project: Progress) => project.progress === 100 || project.is_completed;

/** The larger of what was set for the project and the share of its subtasks that are done. */
export function percentDone(
  project: Progress & { subtasks: readonly { is_completed: boolean }[] },
) {
  const { subtasks, progress } = project;
  if (isCompleted(project)) return 100;
  const done = subtasks.filter((subtask) => subtask.is_completed).length;
  return Math.max(progress, percentOf(done, subtasks.length));
}

interface Due {
  due_date: string | null;
  due_time?: string | null;
  end_time?: string | null;
}

/** Calendar days from today to the due date, negative once it has passed. */
export function daysUntilDue({ due_date }: Due, now: Date) {
  const due = parseLocalDate(due_date);
  return due ? daysBetween(now, due) : undefined;
}

/** Due at an hour, it is overdue after that hour (an exam: after its end), otherwise after the day. */
export function isOverdue(project: Due, now: Date) {
  const days = daysUntilDue(project, now);
  if (days !== 0) return days !== undefined && days < 0;
  const hours = [project.due_time, project.end_time].map((time) => minuteOfDay(time) ?? -1);
  const last = Math.max(...hours);
  return last >= 0 && minuteOfDay(now) > last;
}

export const PROJECT_BUCKETS = ['pending', 'upcoming', 'overdue', 'completed'] as const;
export type ProjectBucket = (typeof PROJECT_BUCKETS)[number];

export function projectStatusBucket(project: Progress & Due, now: Date): ProjectBucket {
  if (isCompleted(project)) return 'completed';
  if (isOverdue(project, now)) return 'overdue';
  const days = daysUntilDue(project, now);
  return days === undefined || days > 2 ? 'pending' : 'upcoming';
}

export const formatDue = (project: { due_date: string | null; due_time: string | null }) =>
  [formatLocalDate(project.due_date), formatTime12h(project.due_time)].filter(Boolean).join(' · ');

export const splitMembers = (members: string | null | undefined) =>
  (members ?? '')
    .split(',')
    .map((entry) => entry.trim())
    .filter(Boolean);

export const joinMembers = (entries: readonly string[]) => entries.join(', ');

/** A registered user, who gets an invitation; any other member is only a name. */
export const isHandle = (member: string) => member.startsWith('@');

/** Adds those that aren't there yet of one or several names, `typed` with commas between them. */
export function withMembers(members: string, typed: string) {
  const entries = splitMembers(members);
  const added = splitMembers(typed).filter((member) => !entries.includes(member));
  return added.length > 0 ? joinMembers([...entries, ...new Set(added)]) : members;
}
