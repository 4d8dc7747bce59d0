import { fsyncSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { openDatabase } from './index.ts';
import { openStore } from './store.ts';

vi.mock('node:fs', async (original) => {
  const fs = await original<typeof import('node:fs')>();
  return { ...fs, fsyncSync: vi.fn(fs.fsyncSync) };
});

test('a write is on the disk when it is answered, and a read syncs nothing', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'corvelle-sync-'));
  const postgres = await openStore(join(folder, 'database'));
  const syncsOf = async (statement: string) => {
    vi.mocked(fsyncSync).mockClear();
    await postgres.exec(statement);
    return vi.mocked(fsyncSync).mock.calls.length;
  };
  await postgres.exec('create table written (id int)');
  expect(await syncsOf('insert into written values (1)')).toBeGreaterThan(0);
  expect(await syncsOf('select from written')).toBe(0);
  await postgres.close();
  await rm(folder, { recursive: true });
}, 60_000);

test('the log is cut back while the database runs', async () => {
  const database = await openDatabase({});
  const run = (text: string) => database.asPlatform((sql) => sql<{ size: number }>(text));
  await run(`create table written as select repeat('x', 1000) from generate_series(1, 30000)`);
  const megabytes = async () =>
    (await run('select sum(size)::int / 1000000 as size from pg_ls_waldir()'))[0]?.size;
  await expect.poll(megabytes, { timeout: 30_000, interval: 200 }).toBeLessThan(10);
  await database.close();
}, 60_000);
