/*
 * Runs real databases through crashes, time limits, waiting lines and change notifications. Tests
 * about what survives use a temporary folder, because a database in memory isn't opened again
 * after its thread ends; the others stay in memory. Where a whole process has to die, a child
 * process runs a small program given as text, and its output tells the test how far it has come.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rename, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { publicKey } from '../http/gate.ts';
import { startServices } from '../server.ts';
import type { Change, Database } from '../types.ts';
import { openDatabase } from './index.ts';
import { lockFolder } from './lock.ts';
import { answerFor } from './turns.ts';

/**
 * An id is printed only after its insert was answered, so each printed number stands for a
 * committed row. With "-e" there is no script path, which makes the folder argv[1].
 */
const program = `
const { openDatabase } = await import(${JSON.stringify(new URL('./index.ts', import.meta.url).href)});
const database = await openDatabase({ dataDir: process.argv[1] });
const write = (text, values) => database.asPlatform((sql) => sql(text, values));
await write('create table if not exists public.written (id int)');
for (let id = 0; ; id++) {
  await write('insert into public.written values ($1)', [id]);
  process.stdout.write(id + ' ');
}`;

const ofWritten = (database: Database) =>
  database.asPlatform((sql) => sql<{ id: number }>('select id from public.written order by id'));

function startWriter(dataDir: string): ChildProcess {
  const words = ['--import', 'tsx', '--input-type=module', '-e', program, dataDir];
  return spawn('node', words, { stdio: ['ignore', 'pipe', 'inherit'] });
}

/** Kills a process in the middle of its work; gives the rows that it had reported as written. */
async function killWriter(writer: ChildProcess): Promise<number[]> {
  let output = '';
  writer.stdout?.on('data', (data) => {
    output += data;
    if (output.length > 500) writer.kill('SIGKILL');
  });
  // "close" comes after the output has ended too; at "exit" some of it could still be on its way.
  await once(writer, 'close');
  // The last part is either empty or a number that the kill cut short, so it is dropped: "7 8 "
  // gives 7 and 8.
  return output.split(' ').slice(0, -1).map(Number);
}

test('a killed process loses nothing that it had answered, and leaves no lock', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'corvelle-database-'));
  const writer = startWriter(dataDir);
  // The first output proves that the writer has the folder open, so the attempt below must meet
  // its lock.
  if (writer.stdout) await once(writer.stdout, 'data');
  await expect(openDatabase({ dataDir })).rejects.toThrow(/already running/);
  const reported = await killWriter(writer);
  const database = await openDatabase({ dataDir });
  const found = new Set((await ofWritten(database)).map(({ id }) => id));
  await database.close();
  await rm(dataDir, { recursive: true });
  expect(reported.length).toBeGreaterThan(100);
  // Only this direction is checked: a row may have been committed without the writer getting to
  // report it.
  expect(reported.filter((id) => !found.has(id))).toEqual([]);
}, 60_000);

/**
 * Prints its own id because the test starts it through a shell and knows only the shell's. The
 * interval keeps it alive with the lock held.
 */
const lockAndWait = `
const { lockFolder } = await import(${JSON.stringify(new URL('./lock.ts', import.meta.url).href)});
await lockFolder(process.argv[1]);
console.log(process.pid);
setInterval(() => {}, 1000);`;

test.runIf(process.platform === 'linux')(
  'a zombie holds no lock',
  async () => {
    const dataDir = await mkdtemp(join(tmpdir(), 'corvelle-lock-'));
    // The shell receives these as "$@" and starts them in the background. Then exec turns the
    // shell itself into "sleep", which thereby becomes the parent.
    const words = ['node', '--import', 'tsx', '--input-type=module', '-e', lockAndWait, dataDir];
    // "sleep" takes no notice of the end of its child.
    const parent = spawn('sh', ['-c', '"$@" & exec sleep 60', 'sh', ...words]);
    const [pid] = await once(parent.stdout, 'data');
    await expect(lockFolder(dataDir)).rejects.toThrow(/already running/);
    process.kill(Number(pid), 'SIGKILL');
    // A zombie still accepts signal 0, so the lock is given up only because its state now reads as
    // ended instead of the start time in the file. Polling allows for the moment that the kill
    // takes.
    await expect.poll(() => lockFolder(dataDir).then(() => 'open')).toBe('open');
    parent.kill();
    await rm(dataDir, { recursive: true });
  },
  60_000,
);

test('tells the changes of each committed transaction', async () => {
  const database = await openDatabase({});
  const heard: Change[][] = [];
  const close = database.onChanges((changes) => heard.push(changes));
  const rename = (name: string) =>
    database.asPlatform((sql) =>
      sql(`update app_modules set name = $1 where id in ('finance', 'recipes')`, [name]),
    );
  // As JSON each repetition takes 6 bytes, two for each character, so a record exceeds 30,000
  // bytes and travels in six pieces of up to 5,400. A cut may fall inside "é" or an escape, which
  // works only if the bytes are joined before they are decoded.
  const long = 'é"\\'.repeat(5000);
  await rename(long);
  await database
    .asPlatform(async (sql) => {
      await sql('delete from app_modules');
      throw new Error('undone');
    })
    .catch(() => undefined);
  await database.asPlatform((sql) => sql(`delete from app_modules where id = 'finance'`));
  await expect.poll(() => heard.length).toBe(2);
  close();
  // The comparison below comes after this, so a change still heard here would show up as a third
  // entry.
  await rename('unheard');
  await database.close();

  const change = { schema: 'public', table: 'app_modules' };
  expect(heard).toEqual([
    ['finance', 'recipes'].map((id) => ({
      ...change,
      type: 'UPDATE',
      record: expect.objectContaining({ id, name: long }),
      old: { id },
      committedAt: heard[0]?.[0]?.committedAt,
    })),
    [
      {
        ...change,
        type: 'DELETE',
        record: null,
        old: { id: 'finance' },
        committedAt: expect.any(String),
      },
    ],
  ]);
}, 60_000);

test("a visitor's endless statement is cancelled and undone, and the next in line is served", async () => {
  const database = await openDatabase({});
  await database.asPlatform(async (sql) => {
    await sql('create table public.written as select 1 as id');
    await sql('grant all on public.written to anon');
  });
  const endless = database.asCaller({ role: 'anon' }, async (sql) => {
    await sql('insert into public.written values (2)');
    await sql(`select count(*) from generate_series(1, 9999) a, generate_series(1, 9999) b,
      generate_series(1, 9999) c`);
  });
  // Asked for while the first transaction still runs. It must see row 1 alone, as the insert of 2
  // is undone along with the endless select.
  const next = database.asCaller({ role: 'anon' }, (sql) => sql('select id from public.written'));
  await expect(endless).rejects.toMatchObject({ code: '57014' });
  expect(await next).toEqual([{ id: 1 }]);
  await database.close();
}, 60_000);

test('whoever kept the database least lately goes next, however many accounts, networks and requests others have', async () => {
  const database = await openDatabase({});
  const order: string[] = [];
  const ask = (network: string, account: string, seconds = 0) =>
    answerFor({ network, account }, () =>
      database.asPlatform((sql) => sql('select pg_sleep($1)', [seconds])),
    ).then(() => order.push(account));
  await Promise.all([
    ask('school', 'ana', 0.3),
    ask('café', 'ana'),
    ask('school', 'ana'),
    ask('school', 'ben'),
    ask('home', 'eva'),
    ask('home', 'eva'),
  ]);
  // Five requests queue while the first sleeps. eva shares neither network nor account with it and
  // goes first, twice; ben shares only the network; ana comes last, though both her requests were
  // made before ben's and one came from a fresh network.
  expect(order).toEqual(['ana', 'eva', 'eva', 'ben', 'ana', 'ana']);
  await database.close();
});

test("a statement that can't be cancelled is ended, and loses nothing that was answered", async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'corvelle-database-'));
  const database = await openDatabase({ dataDir });
  // The third argument sends the commit along with the statement, so no separate one follows.
  const as = (text: string, values?: unknown[]) =>
    database.asCaller({ role: 'anon' }, (sql) => sql(text, values, true));
  await database.asPlatform(async (sql) => {
    // The pattern below, 8,000 times "a" and then a "b", fails only at its end from nearly every
    // position in this text: about 8,000,000 times 8,000 comparisons.
    await sql(`create table public.written as select 1 as id, repeat('a', 8000000) as text`);
    await sql('grant all on public.written to anon');
  });
  await as('insert into public.written values (2)');

  const began = Date.now();
  // This comparison takes minutes, and PostgreSQL doesn't check for a cancel meanwhile.
  const endless = as('update public.written set id = 3 where text like $1', [
    `%${'a'.repeat(8000)}b%`,
  ]);
  const next = ofWritten(database);
  await expect(endless).rejects.toMatchObject({ code: '57014' });
  // Well below the engine's last resort of 60 seconds, so it was the limit of 3 seconds for anon
  // that ended the thread. The waiting read then opens the folder anew.
  expect(Date.now() - began).toBeLessThan(20_000);
  expect(await next).toEqual([{ id: 1 }, { id: 2 }]);
  await database.close();
  await rm(dataDir, { recursive: true });
}, 60_000);

test('after a panic every request gets 503 until the disk is usable again, and no row is lost', async () => {
  const dataDir = await mkdtemp(join(tmpdir(), 'corvelle-database-'));
  const { url, database, stop } = await startServices({ dataDir });
  const log = join(dataDir, 'database/pg_wal');
  const headers = { apikey: publicKey, 'content-type': 'application/json' };
  const post = (path: string, body: object) =>
    fetch(url + path, { method: 'POST', headers, body: JSON.stringify(body) });
  const add = async (id: number) => (await post('/rest/v1/written', { id })).status;
  await database.asPlatform(async (sql) => {
    await sql('create table public.written (id int)');
    await sql('grant all on public.written to anon');
  });
  expect(await add(1)).toBe(201);

  // Without a file for the next part of its log PostgreSQL panics, as on a full disk.
  await database.asPlatform((sql) => sql('select pg_switch_wal()'));
  await rename(log, `${log}.away`);
  // The first insert meets the panic, the second a database that can't be opened again yet.
  expect([await add(2), await add(3)]).toEqual([503, 503]);
  const signIn = { email: 'ana@example.org', password: 'correct horse' };
  expect((await post('/auth/v1/token?grant_type=password', signIn)).status).toBe(503);

  await rename(`${log}.away`, log);
  // For 5 seconds after a failed opening the same error is repeated without another try, so this
  // needs several rounds. It stops at the first 201, which leaves a single row 4.
  await expect.poll(() => add(4), { timeout: 30_000, interval: 2000 }).toBe(201);
  expect(await ofWritten(database)).toEqual([{ id: 1 }, { id: 4 }]);
  await stop();
  await rm(dataDir, { recursive: true });
}, 60_000);
