/*
 * Finds the workout session stored on this device for a user and a day, and tells whether
 * yesterday's is still going.
 */
import { getCurrentUserId } from '@/core/auth/session';
import { addDays, type DayKey, parseDay, toDayKey } from '@/core/dates';
import { readLocalJson } from '@/core/device/localValues';
import type { RoutineExercise } from '../rules/week';
import { resumeSession, tickedSets } from '../rules/workout';

export const sessionKey = (date: DayKey) => `active_workout_session_${getCurrentUserId()}_${date}`;

export const readSession = (key: string, plan: RoutineExercise[]) =>
  resumeSession(readLocalJson(key), plan, Date.now());

/** The day before, if its workout is still under way after midnight. */
export function dayUnderWay(today: DayKey) {
  const before = addDays(parseDay(today) ?? new Date(), -1);
  const session = readSession(sessionKey(toDayKey(before)), []);
  // A session without a ticked set doesn't count: opening yesterday's workout alone won't keep the
  // page on that day.
  return tickedSets(session).length > 0 ? before : undefined;
}
