import { defineQuery, must, patchQuery, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import { ownRows } from '@/core/data/ownRows';
import type { DayKey } from '@/core/dates';
import type { SelfCareDay, SelfCareRange } from '../rules/day';

const entryRows = ownRows('selfcare_daily_entries');
const waterRows = ownRows('selfcare_water_logs');
const journalRows = ownRows('selfcare_journal_entries');

async function fetchRange(userId: string, from: DayKey, to: DayKey) {
  const [entries, water, journal] = await Promise.all([
    must(entryRows.select(userId, 'date, mood, sleep_hours').gte('date', from).lte('date', to)),
    must(waterRows.select(userId, 'date, glasses').gte('date', from).lte('date', to)),
    must(journalRows.select(userId, 'date, mood').gte('date', from).lte('date', to)),
  ]);
  const range: SelfCareRange = {};
  const merge = (date: DayKey, values: SelfCareDay) => {
    range[date] = { ...range[date], ...values };
  };
  for (const { date, mood, sleep_hours } of entries) {
    merge(date, { mood, sleepHours: sleep_hours ?? 0 });
  }
  for (const { date, glasses } of water) merge(date, { waterConsumed: glasses });
  for (const { date, mood } of journal) if (mood) merge(date, { mood });
  return range;
}

export const rangeQuery = defineQuery('selfcare_range', fetchRange, {
  dependsOn: ['selfcare_daily_entries', 'selfcare_water_logs', 'selfcare_journal_entries'],
});

export const useSelfCareRange = (from: DayKey, to: DayKey) => useUserQuery(rangeQuery(from, to));

/** A step up or down from whatever the server has, never below 0. */
interface Step {
  date: DayKey;
  by: number;
}

// The ranges refetch after the last of several quick steps; in between, the counter would jump back.
const showStep =
  (counter: 'waterConsumed' | 'sleepHours') =>
  ({ date, by }: Step) => [
    patchQuery(rangeQuery, (range) => ({
      ...range,
      [date]: { ...range[date], [counter]: Math.max(0, (range[date]?.[counter] ?? 0) + by) },
    })),
  ];

/** Resolves with the day's glasses. */
export const useSetWaterGlasses = () =>
  useUserMutation(
    (_userId: string, { date, by }: Step) =>
      must(db.rpc('add_water_glasses', { p_date: date, p_glasses: by })),
    { optimistic: showStep('waterConsumed') },
  );

/** Resolves with the day's hours of sleep. */
export const useUpsertDailyEntry = () =>
  useUserMutation(
    (_userId: string, { date, by }: Step) =>
      must(db.rpc('add_sleep_hours', { p_date: date, p_hours: by })),
    { optimistic: showStep('sleepHours') },
  );
