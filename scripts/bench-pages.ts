// Opens the built client's pages on a heavy account and prints how fast they are. A time never fails the
// run; a row that can't be played does. `npm run bench:pages -- finance` runs finance.bench.ts alone.

import { readdirSync } from 'node:fs';
import { basename, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { chromium, type Page } from '@playwright/test';
import { grantRole } from '../services/roles.ts';
import { startTestServices } from '../services/testing.ts';
import type { Bench, BenchRow } from '../tests/bench.ts';
import { openPageAs, settle } from '../tests/service.ts';
import { needChromium } from './chromium.ts';

const SUFFIX = '.bench.ts';
/** The browser only reports interactions that take at least this long. */
const FASTEST_MS = 16;
/** Long enough for the query cache to be saved on the device, as on any earlier visit. */
const CACHE_SAVED_MS = 2500;

const files = ['src', 'tests'].flatMap((folder) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith(SUFFIX))
    .map((file) => resolve(folder, file)),
);
const benches = await Promise.all(
  files.sort().map(async (file) => ({
    name: basename(file, SUFFIX),
    ...((await import(pathToFileURL(file).href)).default as Bench),
  })),
);

const names = process.argv.slice(2);
const unknown = names.find((name) => !benches.some((bench) => bench.name === name));
if (unknown) {
  console.error(`No bench "${unknown}". There are: ${benches.map(({ name }) => name).join(', ')}`);
  process.exit(1);
}
const chosen = benches.filter(({ name }) => names.length === 0 || names.includes(name));
const seeded = chosen.some(({ needsAllData }) => needsAllData) ? benches : chosen;

const services = await startTestServices({ clientDir: 'dist' });
const user = await services.createUser('heavy');
const owner = await services.createUser('bench_owner');
await grantRole(services.database, owner.email, 'owner');
await settle(owner);
// Without a PIN, the console would first ask the owner to choose one.
await owner.client.rpc('set_admin_pin', { p_pin: '123456' }).throwOnError();
await settle(user, Object.assign({}, ...seeded.map(({ preferences }) => preferences)));
const sql = (text: string, values?: unknown[]) =>
  services.database.asPlatform((run) => run(text, values));
for (const { seed } of seeded) await seed?.({ user, sql, services });
await sql('analyze');

async function slowestInteraction(page: Page, interact: (page: Page) => Promise<void>) {
  const durations = await page.evaluateHandle((durationThreshold) => {
    const seen: number[] = [];
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries()) {
        if ('interactionId' in entry && entry.interactionId) seen.push(entry.duration);
      }
    }).observe({ type: 'event', durationThreshold } as PerformanceObserverInit);
    return seen;
  }, FASTEST_MS);
  await interact(page);
  // An interaction is reported some time after the frame that answers it.
  await page.waitForTimeout(300);
  return Math.max(FASTEST_MS, ...(await durations.jsonValue()));
}

async function measure(page: Page, { path, content, interact, staff }: BenchRow) {
  const shown = content(page).first();
  const timeToContent = async () => {
    // Playwright's own `waitFor` polls too rarely to measure milliseconds.
    while (!(await shown.isVisible())) {
      if ((await page.evaluate(() => performance.now())) > 60_000) throw new Error('No content');
      await page.waitForTimeout(10);
    }
    return Math.round(await page.evaluate(() => performance.now()));
  };
  await openPageAs(page, staff ? owner : user, path);
  const first = await timeToContent();
  await page.waitForTimeout(CACHE_SAVED_MS);
  await page.reload({ waitUntil: 'commit' });
  const reload = await timeToContent();
  const answer = interact && `slowest answer ${await slowestInteraction(page, interact)} ms`;

  const devTools = await page.context().newCDPSession(page);
  await devTools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devTools.send('Runtime.getHeapUsage');
  const heap = `heap ${Math.round(usedSize / 1e6)} MB`;
  return [`first visit ${first} ms`, `reload ${reload} ms`, answer, heap]
    .filter(Boolean)
    .join(', ');
}

const browser = await chromium.launch({ executablePath: needChromium() });
let isBroken = false;
for (const row of chosen.flatMap(({ rows }) => rows)) {
  const page = await browser.newPage({
    baseURL: services.url,
    viewport: { width: 390, height: 844 },
    locale: 'es-ES',
  });
  const result = await measure(page, row).catch((error: Error) => {
    isBroken = true;
    return `could not be measured. ${error.message}`;
  });
  console.log(`${row.name}: ${result}`);
  await page.close();
}
await browser.close();
await services.stop();
process.exit(isBroken ? 1 : 0);
