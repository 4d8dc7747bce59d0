import { useCallback } from 'react';
import { useUserMutation, useUserQuery } from '@/core/data';
import type { DayKey } from '@/core/dates';
import type { FitnessDayStatus } from '../rules/dayRecords';
import { daysIn, withDays } from './changes';
import { logsQuery, progressQuery, statusesQuery } from './queries';
import { enqueue, useFitnessOfflineSync } from './syncQueue';

/** A `select` that also shows the days waiting on the device. */
function useWithQueued<Field extends keyof FitnessDayStatus>(field: Field) {
  const { queue } = useFitnessOfflineSync();
  return useCallback(
    (stored: Record<DayKey, NonNullable<FitnessDayStatus[Field]>>) =>
      withDays(stored, daysIn(queue), field),
    [queue, field],
  );
}

export const useFitnessDayStatuses = () =>
  useUserQuery(statusesQuery(), { select: useWithQueued('status') });

export const useFitnessDayProgress = () =>
  useUserQuery(progressQuery(), { select: useWithQueued('progress') });

/** Every logged set by date, refetched on each mount. */
export const useWorkoutLogs = () =>
  useUserQuery(logsQuery(), { select: useWithQueued('workout_logs'), staleTime: 0 });

/** Also succeeds without a connection: the day then waits on the device, and the hooks above show it. */
export const useUpsertFitnessDayStatus = () =>
  useUserMutation((userId, { date, status, progress, workout_logs }: FitnessDayStatus) =>
    enqueue(userId, {
      kind: 'day',
      body: { date, status, progress, ...(workout_logs && { workout_logs }) },
    }),
  );
