import { useEffect } from 'react';
import { queryClient } from '@/core/data';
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
    // An unread month shows zeros, and its first answer could be older than this step.
    const range = await queryClient.ensureQueryData({
      ...rangeQuery(...rangeAround(day)),
      retry: false,
    });
    const tap = { id: randomUuid(), date, counter, amount };
    await writes[counter].mutateAsync(tap);
    if (amount < 0) return;
    if (countAfter(range[date], tap) === goals[counter]) celebrate(counter);
    extendStreak(date);
  }

  return {
    reached,
    addWater: (glasses: number) => void step('water', glasses).catch(reportFailure),
    addSleep: (hours: number) => void step('sleep', hours).catch(reportFailure),
  };
}
