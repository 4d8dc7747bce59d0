import { useEffect } from 'react';
import { queryClient, refresh } from '@/core/data';
import { toDayKey } from '@/core/dates';
import { randomUuid } from '@/core/ids';
import { useSheet } from '@/ui/useSheet';
import { rangeQuery, useSetWaterGlasses, useUpsertDailyEntry } from '../data/days';
import { extendStreak, reportFailure } from '../feedback';
import { type Counter, countAfter, type Goals, rangeAround } from '../rules/day';

const CELEBRATION_MS = 2500;

/** Steps the day's water and sleep. `reached` names, for a moment, the goal that a step up has landed on. */
export function useCounters(day: Date, goals: Goals) {
  const writes = { water: useSetWaterGlasses(), sleep: useUpsertDailyEntry() };
  const [reached, celebrate, endCelebration] = useSheet<Counter>();

  useEffect(() => {
    const timer = setTimeout(endCelebration, CELEBRATION_MS);
    return () => clearTimeout(timer);
  }, [endCelebration]);

  async function step(counter: Counter, amount: number) {
    const date = toDayKey(day);
    const { queryKey } = rangeQuery(...rangeAround(day));
    const before = queryClient.getQueryState(queryKey);
    const tap = { id: randomUuid(), date, counter, amount };
    await writes[counter].mutateAsync(tap);
    if (!before?.dataUpdatedAt) {
      // The month's first answer may be on its way, and older than this step.
      await queryClient.cancelQueries({ queryKey });
      refresh([{ queryKey }]);
    }
    if (amount < 0) return;
    if (before?.dataUpdatedAt && countAfter(before.data?.[date], tap) === goals[counter]) {
      celebrate(counter);
    }
    extendStreak(date);
  }

  return {
    reached,
    addWater: (glasses: number) => void step('water', glasses).catch(reportFailure),
    addSleep: (hours: number) => void step('sleep', hours).catch(reportFailure),
  };
}
