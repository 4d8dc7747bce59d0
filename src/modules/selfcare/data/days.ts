import { defineQuery, must, patchQuery, useUserMutation, useUserQuery } from '@/core/data';
import { ownRows } from '@/core/data/ownRows';
import type { DayKey } from '@/core/dates';
import { rowsOf } from '@/core/offline/operation';
import { type SelfCareDay, type SelfCareRange, type Step, withStep } from '../rules/day';

const entryRows = ownRows('selfcare_daily_entries');
const waterRows = ownRows('selfcare_water_logs');
const stepRows = ownRows('selfcare_steps');
const journalRows = ownRows('selfcare_journal_entries');

async function fetchRange(userId: string, from: DayKey, to: DayKey) {
  const [entries, water, journal] = await Promise.all([
    must(
      entryRows
        .select(userId, 'date, mood, sleep_hours, step_ids')
        .gte('date', from)
        .lte('date', to),
    ),
    must(waterRows.select(userId, 'date, glasses, step_ids').gte('date', from).lte('date', to)),
    must(journalRows.select(userId, 'date, mood').gte('date', from).lte('date', to)),
  ]);
  const range: SelfCareRange = {};
  const merge = (date: DayKey, values: SelfCareDay, steps: string[] = []) => {
    const stepIds = [...(range[date]?.stepIds ?? []), ...steps];
    range[date] = { ...range[date], ...values, stepIds };
  };
  for (const { date, mood, sleep_hours, step_ids } of entries) {
    merge(date, { mood, sleepHours: sleep_hours ?? 0 }, step_ids);
  }
  for (const { date, glasses, step_ids } of water) {
    merge(date, { waterConsumed: glasses }, step_ids);
  }
  for (const { date, mood } of journal) if (mood) merge(date, { mood });
  return range;
}

export const rangeQuery = defineQuery('selfcare_range', fetchRange, {
  dependsOn: [
    'selfcare_daily_entries',
    'selfcare_water_logs',
    'selfcare_journal_entries',
    'selfcare_steps',
  ],
  applyWrite: (range, write) =>
    write.table === 'selfcare_steps'
      ? (rowsOf(write) as unknown as Step[]).reduce(withStep, range)
      : range,
  showsQueuedAlone: true,
});

/** While `dataUpdatedAt` is 0, the range hasn't been read: it holds only the steps of this device. */
export const useSelfCareRange = (from: DayKey, to: DayKey) => useUserQuery(rangeQuery(from, to));

// The ranges refetch after the last of several quick steps; in between, the counter would jump back.
const useStep = (counter: Step['counter']) =>
  useUserMutation(
    (userId: string, step: Omit<Step, 'counter'>) => stepRows.insert(userId, { ...step, counter }),
    {
      optimistic: (step) => [
        patchQuery(rangeQuery, (range) => withStep(range, { ...step, counter })),
      ],
    },
  );

/** Adds a step to the day's glasses: `amount` is 1 or -1, not the new number. */
export const useSetWaterGlasses = () => useStep('water');
/** Adds a step to the day's hours of sleep, and leaves the rest of the day's entry alone. */
export const useUpsertDailyEntry = () => useStep('sleep');
