/*
 * Asks the API to generate routines from a fitness profile, either as three alternatives or for a
 * single day. Both mutations send the same trainee data, in which a weight or height that is
 * missing or 0 becomes null.
 */
import { useMutation } from '@tanstack/react-query';
import { apiClient, RestError } from '@/core/data/rest';
import { fetchText } from '@/core/texts';
import { type FitnessProfile, heightOf, trainingOf } from '../rules/metrics';
import { readDecimal } from '../rules/numbers';
import type { DayPlan, RoutineAlternative, RoutineExercise } from '../rules/week';

export const isTooSoon = (error: unknown): error is RestError =>
  error instanceof RestError && error.status === 429;

async function generate<Answer>(path: string, body: object, params?: { dayOfWeek: number }) {
  try {
    return (await apiClient.post<Answer>(path, body, { params, timeout: 25_000 })).data;
  } catch (error) {
    // The new error keeps the status 429, so `isTooSoon` still recognises it and callers can show
    // its translated message. Other errors pass through unchanged.
    throw isTooSoon(error)
      ? new RestError(await fetchText('fitnessPage.generateWait'), 429)
      : error;
  }
}

/** With weight and height the generator spares some people the jumps. */
const traineeOf = (profile: FitnessProfile) => ({
  ...trainingOf(profile),
  weightKg: readDecimal(profile.weight) || null,
  heightCm: heightOf(profile) || null,
});

export const useGenerateRoutines = () =>
  useMutation({
    mutationFn: (profile: FitnessProfile) =>
      generate<RoutineAlternative[]>('/routines/generate/multiple', {
        ...traineeOf(profile),
        count: 3,
      }),
  });

export const useGenerateRoutineDay = () =>
  useMutation({
    // The weekday travels in the query string and the profile in the body. Exercises may come back
    // with fields missing.
    mutationFn: ({ dayOfWeek, params }: { dayOfWeek: number; params: FitnessProfile }) =>
      generate<DayPlan<Partial<RoutineExercise>>>('/routines/generate/day', traineeOf(params), {
        dayOfWeek,
      }),
  });
