/*
 * Describes the selected day and stores it as done. The sets come from a finished workout or from
 * the session on the device. Clearing that session, raising the streak and the toast follow only
 * after the save has succeeded.
 */
import { toDayKey } from '@/core/dates';
import { removeLocal } from '@/core/device/localValues';
import { showToast } from '@/core/notices';
import { showError } from '@/core/notices/toast';
import { translate } from '@/core/texts';
import { useStreakStore } from '@/ui/chrome/streaks';
import { useUpsertFitnessDayStatus } from '../data/days';
import { readSession, sessionKey } from '../data/workoutSession';
import type { DayPlan } from '../rules/week';
import { logsOf, progressOf, type WorkoutSummary } from '../rules/workout';

export interface SelectedDay {
  date: Date;
  plan: DayPlan;
  isDone: boolean;
  isFuture: boolean;
}

export const showSaveFailed = () => showError(translate('fitnessPage.saveFailed'));

/**
 * Marks the day as done, with the sets of a workout: the given one, or the one that is still under way.
 * Throws if that could not be kept.
 */
export function useCompleteDay({ date, plan }: SelectedDay) {
  const upsert = useUpsertFitnessDayStatus();
  return async (workout?: WorkoutSummary) => {
    const day = toDayKey(date);
    // A given workout takes precedence: `underWay` then stays empty, so the session is neither
    // read nor removed here.
    const underWay = workout
      ? []
      : logsOf(readSession(sessionKey(day), plan.exercises), new Date());
    // A rejection leaves the function at this point, with session and streak untouched. Without a
    // given workout the progress is 1, however many sets were ticked.
    await upsert.mutateAsync({
      date: day,
      status: 'done',
      progress: workout ? progressOf(workout.completedSetsCount, workout.totalSetsCount) : 1,
      workout_logs: workout?.completedSetsData ?? (underWay.length > 0 ? underWay : undefined),
      replaces: workout?.replaces,
    });
    // Removes the session only if its sets were part of the save.
    if (underWay.length > 0) removeLocal(sessionKey(day));
    if (!plan.isRest) useStreakStore.getState().incrementFitnessStreak();
    showToast({ message: translate('fitness.routineCompleted'), icon: 'check_circle' });
  };
}
