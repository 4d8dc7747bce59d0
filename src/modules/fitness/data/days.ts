import { useCallback } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import { useUserMutation, useUserQuery } from '@/core/data';
import type { DayKey } from '@/core/dates';
import { readLocal, removeLocal, writeLocal } from '@/core/device/localValues';
import type { FitnessDayStatus } from '../rules/dayRecords';
import { daysIn, withDays } from './changes';
import { finishedWorkoutsQuery, logsQuery, progressQuery, statusesQuery } from './queries';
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

/** Refetched on each mount: finishing another workout replaces the sets of those that it names. */
export const useFinishedWorkouts = (date: DayKey) =>
  useUserQuery(finishedWorkoutsQuery(date), { staleTime: 0 });

const saveDay = (
  userId: string,
  { date, status, progress, workout_logs, replaces, by_checklist = false }: FitnessDayStatus,
) =>
  enqueue(userId, {
    kind: 'day',
    body: { date, status, progress, by_checklist, ...(workout_logs && { workout_logs, replaces }) },
  });

/** The status that the checklist last gave the day on this device, until a workout replaces it. */
const checklistKey = (userId: string, date: DayKey) => `${userId}_day_routine_status_${date}`;

/** Also succeeds without a connection: the day then waits on the device, and the hooks above show it. */
export const useUpsertFitnessDayStatus = () =>
  useUserMutation((userId, day: FitnessDayStatus) => {
    removeLocal(checklistKey(userId, day.date));
    return saveDay(userId, day);
  });

/**
 * Stores the status that the dashboard's checklist gives a day. A finished day stays so unless the
 * checklist itself finished it; the database guards those that this device hasn't heard of.
 */
export function useChecklistStatus(date: DayKey) {
  const statuses = useFitnessDayStatuses().data;
  const save = useUserMutation(saveDay);
  return (status: string, progress: number) => {
    // Until the statuses are known, the day may be a finished one.
    if (!statuses) return;
    const key = checklistKey(getCurrentUserId(), date);
    const isFinished = statuses[date] === 'done' || statuses[date] === 'completed';
    if (isFinished && readLocal(key) !== 'done') return;
    writeLocal(key, status);
    save.mutate({ date, status, progress, by_checklist: true });
  };
}
