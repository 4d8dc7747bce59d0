/*
 * Builds translated labels for weekdays, exercise counts and sets with reps; the caller passes in
 * `t`.
 */
import type { Translate } from '@/core/texts';
import type { RoutineExercise, Weekday } from '../rules/week';

export const dayName = (t: Translate, weekday: Weekday) => t(`fitnessOnboarding.days.${weekday}`);

/**
 * Only a count of exactly 1 takes the singular, so 0 uses the counted text.
 */
export const exerciseCount = (t: Translate, count: number) =>
  count === 1 ? t('fitnessPage.oneExercise') : t('fitness.exercisesCount', { count });

export const setsAndReps = (t: Translate, { sets, reps }: RoutineExercise) =>
  `${sets} ${t('fitness.setsWord')} · ${reps} ${t('fitness.repsWord')}`;
