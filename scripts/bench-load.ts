// Loads the built client's first pages in a browser, as a first visit, and prints what travels. Ends with
// an error when a page outgrows its budget.

import { brotliCompressSync } from 'node:zlib';
import { type BrowserContext, chromium, type Response } from '@playwright/test';
import { startTestServices, type TestServices } from '../services/testing.ts';
import { needChromium } from './chromium.ts';

/** In kB, packed. */
const pages = [
  { name: 'landing', path: '/', script: 120, all: 180 },
  { name: 'login', path: '/login', script: 150, all: 180 },
  { name: 'dashboard', path: '/dashboard', script: 200, all: 260, signedIn: true },
];

/** What a page fetches later than this is no part of its first load. */
const SETTLED_MS = 3000;

/** An answer's head, about. */
const HEAD_BYTES = 350;

async function signIn(context: BrowserContext, services: TestServices) {
  const { id, client } = await services.createUser('bench');
  const preferences = { hasCompletedOnboarding: true };
  await client.from('app_user_preferences').upsert({ user_id: id, preferences });
  const { data } = await client.auth.getSession();
  await context.addInitScript((session) => {
    localStorage.setItem('supabase.auth.token', session);
  }, JSON.stringify(data.session));
}

async function weigh(context: BrowserContext, address: string) {
  const page = await context.newPage();
  const answers: Response[] = [];
  page.on('response', (answer) => answers.push(answer));
  await page.goto(address, { waitUntil: 'load' });
  await page.waitForTimeout(SETTLED_MS);

  const kB = { script: 0, all: 0 };
  for (const answer of answers) {
    const body = await answer.body().catch(() => Buffer.alloc(0));
    const size = (Math.min(body.length, brotliCompressSync(body).length) + HEAD_BYTES) / 1000;
    kB.all += size;
    if (answer.request().resourceType() === 'script') kB.script += size;
  }
  return kB;
}

const services = await startTestServices({ clientDir: process.argv[2] ?? 'dist' });
const browser = await chromium.launch({ executablePath: needChromium() });
let isTooMuch = false;
for (const { name, path, signedIn, ...budget } of pages) {
  const context = await browser.newContext({ serviceWorkers: 'block' });
  if (signedIn) await signIn(context, services);
  const kB = await weigh(context, `${services.url}${path}`);
  await context.close();
  const parts = (['script', 'all'] as const).map((part) => {
    const isOver = kB[part] > budget[part];
    isTooMuch ||= isOver;
    return `${part} ${Math.round(kB[part])} of ${budget[part]} kB${isOver ? ' (too much)' : ''}`;
  });
  console.log(`${name}: ${parts.join(', ')}`);
}
await browser.close();
await services.stop();
process.exit(isTooMuch ? 1 : 0);
