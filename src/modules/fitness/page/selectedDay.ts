import { toDayKey } from '@/core/dates';
import { showToast } from '@/core/notices';
import { showError } from '@/core/notices/toast';
import { translate } from '@/core/texts';
import { useStreakStore } from '@/ui/chrome/streaks';
import { useUpsertFitnessDayStatus } from '../data/days';
import type { DayPlan } from '../rules/week';
import { progressOf, type WorkoutSummary } from '../rules/workout';

export interface SelectedDay {
  date: Date;
  plan: DayPlan;
  isDone: boolean;
  isFuture: boolean;
}

export const showSaveFailed = () => showError(translate('fitnessPage.saveFailed'));

/** Marks the day as done, with a workout's sets or without. Throws if that could not be kept. */
export function useCompleteDay({ date, plan }: SelectedDay) {
  const upsert = useUpsertFitnessDayStatus();
  return async (workout?: WorkoutSummary) => {
    await upsert.mutateAsync({
      date: toDayKey(date),
      status: 'done',
      progress: workout ? progressOf(workout.completedSetsCount, workout.totalSetsCount) : 1,
      workout_logs: workout?.completedSetsData,
    });
    if (!plan.isRest) useStreakStore.getState().incrementFitnessStreak();
    showToast({ message: translate('fitness.routineCompleted'), icon: 'check_circle' });
  };
}
