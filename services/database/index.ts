import { existsSync } from 'node:fs';
import { mkdir, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { PGlite } from '@electric-sql/pglite';
import type { Claims, Database, Sql } from '../types.ts';
import { createChangeFeed, watchPublishedTables } from './changes.ts';
import { lockFolder } from './lock.ts';
import { applyMigrations } from './migrations.ts';
import { openMigrated, openPostgres } from './snapshot.ts';

/** Killed during its first start, a folder has no half-made database: it gets its name when whole. */
async function makeDatabase(folder: string): Promise<void> {
  const draft = `${folder}.new`;
  await rm(draft, { recursive: true, force: true });
  await (await openMigrated(draft)).close();
  await rename(draft, folder);
}

async function openFolder(folder: string): Promise<PGlite> {
  if (!existsSync(folder)) await makeDatabase(folder);
  // Left behind by a killed process; our own lock tells whether another one is really there.
  await rm(join(folder, 'postmaster.pid'), { force: true });
  const postgres = await openPostgres({ dataDir: folder });
  await applyMigrations(postgres);
  return postgres;
}

const setCaller = `select set_config('request.jwt.claims', $1, true), set_config('role', $2, true)`;

function createDatabase(postgres: PGlite, close: () => Promise<void>): Database {
  const feed = createChangeFeed(postgres);

  async function transact<Result>(
    claims: Claims | undefined,
    work: (sql: Sql) => Promise<Result>,
  ): Promise<Result> {
    await feed.ready();
    return postgres.transaction(async (transaction) => {
      if (claims) await transaction.query(setCaller, [JSON.stringify(claims), claims.role]);
      return work(async <Row>(text: string, values?: unknown[]) => {
        return (await transaction.query<Row>(text, values)).rows;
      });
    });
  }

  return {
    asPlatform: (work) => transact(undefined, work),
    asCaller: transact,
    onChanges: feed.onChanges,
    async close() {
      await feed.ready();
      await close();
    },
  };
}

export interface DatabaseOptions {
  /** In memory when absent. */
  dataDir?: string;
}

export async function openDatabase({ dataDir }: DatabaseOptions): Promise<Database> {
  if (!dataDir) {
    const postgres = await openMigrated();
    await watchPublishedTables(postgres);
    return createDatabase(postgres, () => postgres.close());
  }
  await mkdir(dataDir, { recursive: true, mode: 0o700 });
  const unlock = await lockFolder(dataDir);
  try {
    const postgres = await openFolder(join(dataDir, 'database'));
    await watchPublishedTables(postgres);
    return createDatabase(postgres, async () => {
      await postgres.close();
      await unlock();
    });
  } catch (error) {
    await unlock();
    throw error;
  }
}
