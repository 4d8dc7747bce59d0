// Loads each page of the built client in a browser, as a first visit, and prints what travels. Ends with
// an error when a page outgrows its budget. `--only finance` takes the addresses with that word.

import { createHash } from 'node:crypto';
import { parseArgs } from 'node:util';
import { brotliCompressSync } from 'node:zlib';
import { type BrowserContext, chromium, type Response } from '@playwright/test';
import { grantRole } from '../services/roles.ts';
import { startTestServices, type TestServices } from '../services/testing.ts';
import { needChromium } from './chromium.ts';
import { type ListedPage, listPages } from './listPages.ts';

/** In kB, compressed. */
const budgets: Record<string, { script: number; all: number }> = {
  '/': { script: 120, all: 180 },
  '/login': { script: 160, all: 190 },
  '/dashboard': { script: 243, all: 303 },
};
const USUAL_BUDGET = { script: 265, all: 320 };

const PAGES_AT_ONCE = 3;

/** What a page fetches later than this is no part of its first load. */
const SETTLED_MS = 3000;

/** Roughly what the headers of one response weigh. */
const HEAD_BYTES = 350;

let users = 0;

async function signIn(
  context: BrowserContext,
  services: TestServices,
  { address, audience }: ListedPage,
) {
  const { id, email, client } = await services.createUser(`bench_${++users}`);
  if (audience === 'staff') await grantRole(services.database, email, 'owner');
  // Whoever is through with the wizard is sent on to the dashboard.
  const preferences = { hasCompletedOnboarding: address !== '/onboarding' };
  await client.from('app_user_preferences').upsert({ user_id: id, preferences });
  const { data } = await client.auth.getSession();
  await context.addInitScript((session) => {
    localStorage.setItem('supabase.auth.token', session);
  }, JSON.stringify(data.session));
}

const sizes = new Map<string, number>();

/** Compressing takes long, and most files come with every page. */
function compressedSize(body: Buffer) {
  const key = createHash('sha256').update(body).digest('hex');
  const size = sizes.get(key) ?? Math.min(body.length, brotliCompressSync(body).length);
  sizes.set(key, size);
  return size;
}

async function weigh(context: BrowserContext, address: string) {
  const page = await context.newPage();
  const answers: Response[] = [];
  page.on('response', (answer) => answers.push(answer));
  await page.goto(address, { waitUntil: 'load' });
  await page.waitForTimeout(SETTLED_MS);
  // Weighing takes time of its own, in which later files would arrive.
  page.removeAllListeners('response');

  const kB = { script: 0, all: 0 };
  for (const answer of answers) {
    // Imported from the browser's cache right after.
    if (answer.request().resourceType() === 'fetch' && answer.url().endsWith('.js')) continue;
    const body = await answer.body().catch(() => Buffer.alloc(0));
    const size = (compressedSize(body) + HEAD_BYTES) / 1000;
    kB.all += size;
    if (answer.request().resourceType() === 'script') kB.script += size;
  }
  return kB;
}

const { values, positionals } = parseArgs({
  options: { only: { type: 'string', default: '' } },
  allowPositionals: true,
});
const waiting = (await listPages()).filter(({ address }) => address.includes(values.only));
const services = await startTestServices({ clientDir: positionals[0] ?? 'dist' });
const browser = await chromium.launch({ executablePath: needChromium() });
let isTooMuch = false;

async function report(listed: ListedPage) {
  const { address, audience } = listed;
  const context = await browser.newContext({ serviceWorkers: 'block' });
  if (audience !== 'visitor') await signIn(context, services, listed);
  const kB = await weigh(context, `${services.url}${address}`);
  await context.close();
  const budget = budgets[address] ?? USUAL_BUDGET;
  const parts = (['script', 'all'] as const).map((part) => {
    const isOver = kB[part] > budget[part];
    isTooMuch ||= isOver;
    return `${part} ${Math.round(kB[part])} of ${budget[part]} kB${isOver ? ' (too much)' : ''}`;
  });
  console.log(`${address}: ${parts.join(', ')}`);
}

while (waiting.length > 0) await Promise.all(waiting.splice(0, PAGES_AT_ONCE).map(report));
await browser.close();
await services.stop();
process.exit(isTooMuch ? 1 : 0);
