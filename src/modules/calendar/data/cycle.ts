import { useEffect } from 'react';
import {
  defineQuery,
  must,
  queryClient,
  refresh,
  useUserMutation,
  useUserQuery,
} from '@/core/data';
import { removeCachedRow, upsertCachedRows } from '@/core/data/cachedRows';
import { db } from '@/core/data/database';
import { type NewRow, ownRows } from '@/core/data/ownRows';
import { type DayKey, toDayKey } from '@/core/dates';
import { menstrualSettingsQuery } from '@/modules/selfcare';
import { type CycleLog, cycleLogFields, hasRealFlow, nextCycleStart } from '../rules/cycle';

const logRows = ownRows('app_menstrual_logs');
const settingsRows = ownRows('app_menstrual_settings');

const cycleLogsQuery = defineQuery('app_menstrual_logs', (userId) =>
  logRows.list(userId, (query) => query.order('date')),
);

export const useCycleLogs = () => useUserQuery(cycleLogsQuery(), { staleTime: 0 });

/** The settings. A woman who has none gets the tracker switched on. */
export function useCycleSettings() {
  const settings = useUserQuery(menstrualSettingsQuery(), { staleTime: 0 });
  const hasNone = settings.isFetchedAfterMount && settings.isSuccess && settings.data === null;
  useEffect(() => {
    if (hasNone) switchOnForWomen().catch(console.error);
  }, [hasNone]);
  return settings.data;
}

async function switchOnForWomen() {
  const { user } = (await db.auth.getUser()).data;
  if (user?.user_metadata.gender !== 'female') return;
  // Not an upsert: a choice made elsewhere in the meantime stands.
  await settingsRows.insert(user.id, { is_enabled: true });
  refresh([menstrualSettingsQuery]);
}

/** From the server's rows, because an outdated cache would move the date back. */
async function storeCycleStart(userId: string, date: DayKey, before: CycleLog | null) {
  const [settings, logs] = await Promise.all([
    queryClient.fetchQuery({ ...menstrualSettingsQuery(), staleTime: 0, retry: false }),
    logRows.list(userId),
  ]);
  const earlier = logs.filter((log) => log.date !== date).concat(before ?? []);
  const start = nextCycleStart(settings, earlier, logs, toDayKey(new Date()));
  if (!start || start === settings?.last_period_date) return;
  await settingsRows.upsert(userId, { last_period_date: start }, 'user_id');
}

/** The day's log as the server has it, whatever the form was opened with. */
export const useReadCycleLog = () =>
  useUserMutation((userId, date: DayKey) =>
    must(logRows.select(userId).eq('date', date).maybeSingle()),
  );

/** Fields that aren't given keep their stored values, which another device may have written. */
export const useSaveCycleLog = () =>
  useUserMutation(
    async (userId, log: NewRow<'app_menstrual_logs'>) => {
      const { date } = log;
      const before = await must(logRows.select(userId).eq('date', date).maybeSingle().retry(false));
      const fields = cycleLogFields({ ...before, ...log });
      const updated_at = new Date().toISOString();
      const row = { ...fields, notes: fields.notes.trim(), date, updated_at };
      const stored = await logRows.upsert(userId, row, 'user_id,date');
      upsertCachedRows('app_menstrual_logs', [stored]);
      // The log is saved and the estimate reads it, so a failure here must not throw.
      if (hasRealFlow(stored)) await storeCycleStart(userId, date, before).catch(console.error);
    },
    { refreshes: [cycleLogsQuery, menstrualSettingsQuery] },
  );

export const useDeleteCycleLog = () =>
  useUserMutation(async (userId, id: string) => {
    await logRows.remove(userId, id);
    removeCachedRow('app_menstrual_logs', id);
  });
