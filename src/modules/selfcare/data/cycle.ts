import { defineQuery, must, queryClient, useUserMutation, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { type NewRow, ownRows } from '@/core/data/ownRows';

export type MenstrualSettings = Row<'app_menstrual_settings'>;

const settingsRows = ownRows('app_menstrual_settings');

export const menstrualSettingsQuery = defineQuery(
  'menstrual_settings',
  (userId): Promise<MenstrualSettings | null> => must(settingsRows.select(userId).maybeSingle()),
  { dependsOn: ['app_menstrual_settings'] },
);

export const useMenstrualSettings = () => useUserQuery(menstrualSettingsQuery());

/** A row can exist with nothing but the switch in it. */
export const isCycleSetUp = (settings: MenstrualSettings | null | undefined) =>
  Boolean(settings?.last_period_date && settings.avg_cycle_length);

/** Columns that aren't given keep their stored values. */
export const useUpsertMenstrualSettings = () =>
  useUserMutation(
    async (userId, changes: NewRow<'app_menstrual_settings'>) => {
      const row = { ...changes, updated_at: new Date().toISOString() };
      const stored = await settingsRows.upsert(userId, row, 'user_id');
      queryClient.setQueryData(menstrualSettingsQuery().queryKey, (known) =>
        // The cache is empty if another account has signed in meanwhile.
        known === undefined ? undefined : stored,
      );
      return stored;
    },
    { refreshes: [menstrualSettingsQuery] },
  );
