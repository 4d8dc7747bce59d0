import { createHash } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { PGlite, type PGliteOptions, types } from '@electric-sql/pglite';
import { pgcrypto } from '@electric-sql/pglite/contrib/pgcrypto';
import { realFsync } from './durability.ts';
import { applyMigrations, readMigrations, readPlatform } from './migrations.ts';

/** Texts go to PostgreSQL as they are, whatever the parameter's type: it reads them itself. */
const serializers = Object.fromEntries(
  Object.entries(types.serializers).map(([type, serialize]) => [
    type,
    (value: unknown) => (typeof value === 'string' ? value : serialize(value)),
  ]),
);

/** Its other messages come with the errors, and hold what users have entered. */
function tellPanic(line: string): boolean {
  if (line.includes(' PANIC: ')) console.error(line);
  return true;
}

export const openPostgres = (options: PGliteOptions): Promise<PGlite> =>
  PGlite.create({
    ...options,
    extensions: { pgcrypto, realFsync },
    onStderr: tellPanic,
    // Small buffers and logs open several times as fast, and one person's data needs no more.
    // Finished logs are removed in place of being kept for the next ones.
    initDbStartParams: ['--wal-segsize=1'],
    startParams: [
      ...PGlite.defaultStartParams,
      ...['-c', 'shared_buffers=16MB', '-c', 'max_stack_depth=400kB'],
      // The usual method, fdatasync, never reaches the disk from here.
      ...['-c', 'fsync=on', '-c', 'wal_sync_method=fsync'],
      ...['-c', 'wal_recycle=off', '-c', 'wal_init_zero=off'],
    ],
    serializers,
    // A day has no time zone: it stays the text that it is.
    parsers: { [types.DATE]: (text: string) => text },
  });

const packages = fileURLToPath(new URL('../../node_modules/', import.meta.url));
const cache = join(packages, '.cache/corvelle');

/** Made by exactly these SQL files and this PostgreSQL. */
async function snapshotFile(): Promise<string> {
  const postgres = await readFile(join(packages, '@electric-sql/pglite/package.json'));
  const hash = createHash('sha256').update(postgres);
  for (const { path, text } of [readPlatform(), ...readMigrations()]) {
    hash.update(`\0${path}\0${text}`);
  }
  return join(cache, `database-${hash.digest('hex').slice(0, 16)}.tar`);
}

/** Only saves time: a folder that can't be written is no reason to fail. */
async function keepSnapshot(postgres: PGlite, file: string): Promise<void> {
  const dump = await postgres.dumpDataDir('none');
  const draft = `${file}.${process.pid}`;
  try {
    await mkdir(cache, { recursive: true });
    const outdated = (await readdir(cache)).filter((name) => /^database-\w+\.tar$/.test(name));
    await writeFile(draft, new Uint8Array(await dump.arrayBuffer()));
    await rename(draft, file);
    await Promise.all(outdated.map((name) => rm(join(cache, name), { force: true })));
  } catch {
    await rm(draft, { force: true });
  }
}

/** Its bytes as they are: Node copies the content of an ordinary blob, which takes long. */
class Snapshot extends Blob {
  constructor(private readonly content: ArrayBuffer) {
    super();
  }

  override async arrayBuffer(): Promise<ArrayBuffer> {
    return this.content;
  }
}

/** In one piece; the asynchronous way would put it together from many. */
function readSnapshot(file: string): Snapshot | undefined {
  if (!existsSync(file)) return undefined;
  const { buffer, byteOffset, length } = readFileSync(file);
  return new Snapshot(buffer.slice(byteOffset, byteOffset + length));
}

/** Nobody makes further databases here, and without the templates all copies are half as large. */
async function dropTemplates(postgres: PGlite): Promise<void> {
  await postgres.exec(`update pg_database set datistemplate = false`);
  for (const name of ['template0', 'template1']) await postgres.exec(`drop database ${name}`);
  await postgres.exec('checkpoint');
}

/** A new database with all migrations, in memory or in an empty folder. */
export async function openMigrated(dataDir?: string): Promise<PGlite> {
  const file = await snapshotFile();
  const loadDataDir = readSnapshot(file);
  if (loadDataDir) return openPostgres({ dataDir, loadDataDir });
  const postgres = await openPostgres({ dataDir });
  await applyMigrations(postgres);
  await dropTemplates(postgres);
  await keepSnapshot(postgres, file);
  return postgres;
}
