/*
 * Works out, from stored dates and a time the caller passes in, when an archived semester is due
 * for removal and how far a semester has come. The purge test and the countdown both rest on
 * removalTime, so they agree when they are given the same `now`. Progress comes from the dates if
 * they form a span, and from the stored numbers otherwise.
 */
import { DAY_MS, daysBetween } from '@/core/dates';
import { clamp } from '@/core/numbers';
import { parseLocalDate } from './dates';

const ARCHIVE_DAYS = 30;
const DEFAULT_WEEKS = 16;

interface Archived {
  is_archived: boolean;
  archived_at?: string | null;
  updated_at?: string | null;
  created_at?: string | null;
}

/**
 * A missing or unreadable instant becomes 0 instead of NaN, which would spoil Math.max and every
 * comparison after it.
 */
const timeOf = (instant: string | null | undefined) => Date.parse(instant ?? '') || 0;

function removalTime(semester: Archived, now: number) {
  const lastChange = Math.max(timeOf(semester.updated_at), timeOf(semester.archived_at));
  // The creation date counts only when neither later date is readable. With no date at all the
  // count starts at `now`, so the semester is not due and the countdown stays at 30.
  return (lastChange || timeOf(semester.created_at) || now) + ARCHIVE_DAYS * DAY_MS;
}

export const isDueForPurge = (semester: Archived, now: number) =>
  semester.is_archived && now > removalTime(semester, now);

/** Capped, because the server's clock may be ahead of the device's. */
export const daysUntilPurge = (semester: Archived, now: number) =>
  clamp(Math.ceil((removalTime(semester, now) - now) / DAY_MS), 0, ARCHIVE_DAYS);

interface Term {
  start_date: string | null;
  end_date: string | null;
  total_weeks: number | null;
  current_week: number | null;
  progress: number | null;
}

/** By the calendar; the stored values serve a semester whose dates give no span. */
export function semesterProgress(semester: Term, now: number) {
  const start = parseLocalDate(semester.start_date);
  const end = parseLocalDate(semester.end_date);
  // Equal dates count as no span too; the percentage below would divide by zero.
  if (!start || !end || end <= start) {
    const weeks = semester.total_weeks || DEFAULT_WEEKS;
    return { weeks, week: semester.current_week ?? 1, percent: semester.progress ?? 0 };
  }
  const weeks = Math.ceil(daysBetween(start, end) / 7);
  // Negative before the first day, which the clamp below turns into 0 percent.
  const passed = now - start.getTime();
  return {
    weeks,
    week: clamp(Math.floor(daysBetween(start, new Date(now)) / 7) + 1, 1, weeks),
    percent: clamp(Math.round((passed * 100) / (end.getTime() - start.getTime())), 0, 100),
  };
}

export const NEW_SEMESTER = {
  progress: 0,
  total_weeks: DEFAULT_WEEKS,
  current_week: 1,
  gpa: 0,
  is_archived: false,
  archived_at: null,
};
