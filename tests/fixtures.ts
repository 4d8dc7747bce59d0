import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { type BrowserContext, test as base, expect, type Page } from '@playwright/test';
import { grantRole } from '../services/roles.ts';
import {
  startTestServices,
  type TestServices,
  type TestUser,
  testPassword,
} from '../services/testing.ts';
import { type Connection, connectionOf } from './connection.ts';
import { openPageAs } from './service.ts';

export { expect, type TestUser, testPassword };

interface Device {
  page: Page;
  context: BrowserContext;
  connection: Connection;
}

interface Corvelle {
  /** A confirmed account that nobody else in this run has. */
  newUser: (metadata?: Record<string, unknown>) => Promise<TestUser>;
  /** A new account with a role of the staff. */
  newStaff: (role: 'owner' | 'admin' | 'support') => Promise<TestUser>;
  /** Opens a page as this account, as if it had signed in on this device before. */
  openAs: (user: TestUser, path: string) => Promise<void>;
  /** The network between `page` and the services. */
  connection: Connection;
  /** Opens a page in another browser, with storage and a session of its own. */
  secondDevice: (user: TestUser, path: string) => Promise<Device>;
  /** Fails the journey when a page throws an error that nothing catches. */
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

  newStaff: ({ services, newUser }, use) =>
    use(async (role) => {
      const user = await newUser();
      await grantRole(services.database, user.email, role);
      return user;
    }),

  openAs: ({ page }, use) => use((user, path) => openPageAs(page, user, path)),

  connection: ({ context }, use) => use(connectionOf(context)),

  secondDevice: async ({ browser, services, pageErrors }, use) => {
    const contexts: BrowserContext[] = [];
    await use(async ({ email }, path) => {
      const client = services.createClient();
      const { error } = await client.auth.signInWithPassword({ email, password: testPassword });
      if (error) throw error;
      const context = await browser.newContext();
      contexts.push(context);
      const page = await context.newPage();
      page.on('pageerror', (thrown) => pageErrors.push(thrown));
      await openPageAs(page, { client }, path);
      return { page, context, connection: connectionOf(context) };
    });
    await Promise.all(contexts.map((context) => context.close()));
  },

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
  // A text that is still fading in has too little contrast.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  // As a script of the page it would be refused: the page takes only its own.
  await page.evaluate(axe);
  const faults = await page.evaluate(async () => {
    const { axe } = window as unknown as { axe: typeof import('axe-core') };
    const { violations } = await axe.run(document, { resultTypes: ['violations'] });
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' | ')}`);
  });
  await page.emulateMedia({ reducedMotion: null });
  expect(faults).toEqual([]);
}
