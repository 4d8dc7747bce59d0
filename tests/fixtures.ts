import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { test as base, expect, type Page } from '@playwright/test';
import { startTestServices, type TestServices, type TestUser } from '../services/testing.ts';

export { testPassword } from '../services/testing.ts';
export { expect };

interface Corvelle {
  /** A confirmed account that nobody else in this run has. */
  newUser: (metadata?: Record<string, unknown>) => Promise<TestUser>;
  /** Opens a page as this account, as if it had signed in on this device before. */
  openAs: (user: TestUser, path: string) => Promise<void>;
  /** Fails the journey when the page raises an error that nothing catches. */
  pageErrors: Error[];
}

let users = 0;

export const test = base.extend<Corvelle, { services: TestServices }>({
  services: [
    // biome-ignore lint/correctness/noEmptyPattern: the runner reads the fixtures from the pattern
    async ({}, use) => {
      const services = await startTestServices({ clientDir: 'dist' });
      await use(services);
      await services.stop();
    },
    { scope: 'worker', timeout: 60_000 },
  ],
  baseURL: ({ services }, use) => use(services.url),

  newUser: ({ services }, use) =>
    use((metadata) => services.createUser(`user_${process.pid}_${++users}`, metadata)),

  openAs: ({ page }, use) =>
    use(async (user, path) => {
      const { data } = await user.client.auth.getSession();
      await page.goto('/mailbox.json');
      await page.evaluate((session) => {
        localStorage.setItem('supabase.auth.token', session);
      }, JSON.stringify(data.session));
      await page.goto(path);
    }),

  pageErrors: [
    async ({ page }, use) => {
      const errors: Error[] = [];
      page.on('pageerror', (error) => errors.push(error));
      await use(errors);
      expect(errors).toEqual([]);
    },
    { auto: true },
  ],
});

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

/** What keeps somebody from using the page, as far as a program can tell. */
export async function expectAccessible(page: Page) {
  // As a script of the page it would be refused: the page takes only its own.
  await page.evaluate(axe);
  const faults = await page.evaluate(async () => {
    const { axe } = window as unknown as { axe: typeof import('axe-core') };
    const { violations } = await axe.run(document, { resultTypes: ['violations'] });
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' | ')}`);
  });
  expect(faults).toEqual([]);
}
