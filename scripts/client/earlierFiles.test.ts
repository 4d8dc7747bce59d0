/*
 * Runs several releases against one temporary folder, each a full cycle of setting the assets
 * aside, writing a new build and bringing the older files back. The calls share that folder and
 * its list, so their order and rising day numbers matter.
 */
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { bringAssetsBack, setAssetsAside } from './earlierFiles.ts';

const folder = mkdtempSync(join(tmpdir(), 'corvelle-build-'));
afterAll(() => rmSync(folder, { recursive: true }));

const assets = () => readdirSync(join(folder, 'assets')).filter((name) => name !== 'earlier.json');

function write(...files: string[]) {
  mkdirSync(join(folder, 'assets'), { recursive: true });
  for (const file of files) writeFileSync(join(folder, file), file);
}

/**
 * Days beyond January roll over in `Date.UTC`, so day 90 is simply 89 days after day 1.
 */
async function release(day: number, ...files: string[]) {
  await setAssetsAside(folder);
  expect(readdirSync(folder)).toEqual(['.earlier']);
  write('index.html', ...files.map((file) => `assets/${file}`));
  await bringAssetsBack(folder, Date.UTC(2026, 0, day));
  return assets();
}

test('the files of a release stay for 30 days after the next one', async () => {
  expect(await release(1, 'a.js', 'a.js.br', 'b.js')).toEqual(['a.js', 'a.js.br', 'b.js']);
  // However long a release was in use, its files stay from its end on.
  expect(await release(90, 'b.js', 'c.js')).toEqual(['a.js', 'a.js.br', 'b.js', 'c.js']);
  expect(await release(119, 'c.js')).toEqual(['a.js', 'a.js.br', 'b.js', 'c.js']);
  // a.js was first missing on day 90, so it was kept until day 120; b.js, missing since day 119,
  // has until day 149.
  expect(await release(121, 'c.js')).toEqual(['b.js', 'c.js']);

  // A build that was broken off leaves nothing lost.
  await setAssetsAside(folder);
  write('assets/d.js');
  expect(await release(122, 'd.js')).toEqual(['b.js', 'c.js', 'd.js']);
  expect(await release(150, 'd.js')).toEqual(['c.js', 'd.js']);
});
