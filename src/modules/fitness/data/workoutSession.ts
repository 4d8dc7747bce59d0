import { getCurrentUserId } from '@/core/auth/session';
import type { DayKey } from '@/core/dates';
import { readLocalJson } from '@/core/platform/localValues';
import { resumeSession } from '../rules/workout';

export const sessionKey = (date: DayKey) => `active_workout_session_${getCurrentUserId()}_${date}`;

export const readSession = (key: string) => resumeSession(readLocalJson(key), Date.now());
