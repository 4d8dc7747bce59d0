import { getCurrentUserId } from '@/core/auth/session';
import type { DayKey } from '@/core/dates';
import { readLocalJson } from '@/core/platform/localValues';
import type { RoutineExercise } from '../rules/week';
import { resumeSession } from '../rules/workout';

export const sessionKey = (date: DayKey) => `active_workout_session_${getCurrentUserId()}_${date}`;

export const readSession = (key: string, plan: RoutineExercise[]) =>
  resumeSession(readLocalJson(key), plan, Date.now());
