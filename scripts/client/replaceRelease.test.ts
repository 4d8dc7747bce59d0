/*
 * Moves a series of small builds into one temporary folder and checks after each which assets are
 * left. The releases build on each other through the list of kept files, so their order matters.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { replaceRelease } from './replaceRelease.ts';

const folder = mkdtempSync(join(tmpdir(), 'corvelle-build-'));
afterAll(() => rmSync(folder, { recursive: true }));

async function release(day: number, ...files: string[]) {
  // The build lies inside the folder it will replace, so its own files must not be counted as
  // those of an earlier release.
  const build = join(folder, '.next');
  for (const file of ['index.html', ...files]) {
    mkdirSync(dirname(join(build, file)), { recursive: true });
    // The content names the day, which shows below that `index.html` was really replaced.
    writeFileSync(join(build, file), `day ${day}`);
  }
  await replaceRelease(folder, build, Date.UTC(2026, 0, day));
  expect(readFileSync(join(folder, 'index.html'), 'utf8')).toBe(`day ${day}`);
  return readdirSync(join(folder, 'assets')).filter((name) => name !== 'earlier.json');
}

test('the assets of a release stay for 30 days after the next one, its other files don’t', async () => {
  const first = ['assets/a.js', 'assets/a.js.br', 'assets/b.js', 'old/index.html'];
  expect(await release(1, ...first)).toEqual(['a.js', 'a.js.br', 'b.js']);
  // However long a release was in use, its files stay from its end on.
  const second = await release(90, 'assets/b.js', 'assets/c.js');
  expect(second).toEqual(['a.js', 'a.js.br', 'b.js', 'c.js']);
  // Outside `assets/` a file goes with the next release; only its emptied folder remains.
  expect(readdirSync(join(folder, 'old'))).toEqual([]);
  expect(await release(119, 'assets/c.js')).toEqual(['a.js', 'a.js.br', 'b.js', 'c.js']);
  // a.js was kept until day 120 (90 + 30), b.js until day 149 (119 + 30).
  expect(await release(121, 'assets/c.js')).toEqual(['b.js', 'c.js']);
});
