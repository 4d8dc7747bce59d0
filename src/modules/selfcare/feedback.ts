/*
 * Turns errors into translated toasts and counts an entry for today towards the self-care streak.
 */
import { type DayKey, toDayKey } from '@/core/dates';
import { reasonFor } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { isNetworkError } from '@/core/offline';
import { translate } from '@/core/texts';
import { useStreakStore } from '@/ui/chrome/streaks';

/**
 * A network error gets the offline text before any other reason is looked up; an error without a
 * reason gets the general one.
 */
export const failureText = (error: unknown) =>
  translate(
    isNetworkError(error) ? 'selfcarePage.offline' : (reasonFor(error) ?? 'selfcarePage.failed'),
  );

export const reportFailure = (error: unknown) => showError(failureText(error));

/** After something was logged. Filling in other days doesn't count. */
export function extendStreak(date: DayKey) {
  if (date === toDayKey(new Date())) useStreakStore.getState().incrementSelfCareStreak();
}
