import type { Page } from '@playwright/test';
import type { TestServices, TestUser } from '../services/testing.ts';

/** Somebody who has been here before: no first run. */
export async function settle({ client, id }: TestUser, preferences: object = {}) {
  const known = { hasCompletedOnboarding: true, language: 'es', ...preferences };
  await client
    .from('app_user_preferences')
    .insert({ user_id: id, preferences: known })
    .throwOnError();
}

/** Opens a page as if the account had signed in on this device before. */
export async function openPageAs(page: Page, { client }: Pick<TestUser, 'client'>, path: string) {
  const { data } = await client.auth.getSession();
  // Any document of this origin that isn't the application.
  await page.goto('/icons/logo.svg');
  await page.evaluate((session) => {
    localStorage.setItem('supabase.auth.token', session);
  }, JSON.stringify(data.session));
  await page.goto(path);
}

/** Stores a row of this account and returns its id. */
export async function storeRow({ client, id }: TestUser, table: string, row: object) {
  const { data } = await client
    .from(table)
    .insert({ user_id: id, ...row })
    .select('id')
    .single()
    .throwOnError();
  return String(data.id);
}

/** Preferences with which every module opens on its own page, with nothing in front of it. */
export const PAST_FIRST_RUNS = {
  academic_onboarding: true,
  calendar_onboarding: true,
  finance_onboarding: true,
  fitness_onboarding: true,
  recipes_onboarding: true,
  selfcare_onboarding: true,
  weight_log_interval_days: 0,
};

/** What the server has of a table for this account. */
export async function storedRows(
  { client }: Pick<TestUser, 'client'>,
  table: string,
  columns: string,
  order = 'created_at',
) {
  const { data } = await client.from(table).select(columns).order(order).throwOnError();
  return data;
}

/** As staff would store it in the console; without a value the setting is taken away. */
export const storeSetting = ({ database }: TestServices, key: string, value?: unknown) =>
  database.asPlatform((sql) =>
    value === undefined
      ? sql('delete from public.app_system_settings where key = $1', [key])
      : sql(
          `insert into public.app_system_settings (key, value) values ($1, $2)
           on conflict (key) do update set value = excluded.value`,
          [key, JSON.stringify(value)],
        ),
  );

/** The link of the newest mail to this address. */
export async function mailedLink(services: TestServices, address: string): Promise<string> {
  const mail = (await services.mails()).find(({ to }) => to === address);
  const link = mail?.text.match(/https?:\S+/)?.[0];
  if (link) return link;
  throw new Error(`No mail with a link went to ${address}`);
}
