import { existsSync } from 'node:fs';
import { rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import type { PGlite } from '@electric-sql/pglite';
import { watchPublishedTables } from './changes.ts';
import { endOnPanic, syncFolder, syncTree } from './durability.ts';
import { applyMigrations } from './migrations.ts';
import { openMigrated, openPostgres } from './snapshot.ts';
import { unavailable } from './unusable.ts';

/** Builds the database under another name first, so that a killed start leaves no half-made one. */
async function makeDatabase(folder: string): Promise<void> {
  const draft = `${folder}.new`;
  await rm(draft, { recursive: true, force: true });
  await (await openMigrated(draft)).close();
  await syncTree(draft);
  await rename(draft, folder);
  syncFolder(dirname(folder));
}

async function openFolder(folder: string): Promise<PGlite> {
  if (!existsSync(folder)) await makeDatabase(folder);
  // Left behind by a killed process; our own lock tells whether another one is really there.
  await rm(join(folder, 'postmaster.pid'), { force: true });
  const postgres = await openPostgres({ dataDir: folder }).catch((cause) => {
    const message = `The database in ${folder} can't be opened: its disk may be full, or it may be damaged.`;
    throw unavailable(message, cause);
  });
  endOnPanic(postgres);
  await applyMigrations(postgres);
  return postgres;
}

/** PostgreSQL with everything applied, in memory when there is no folder. */
export async function openStore(folder: string | undefined): Promise<PGlite> {
  const postgres = await (folder ? openFolder(folder) : openMigrated());
  await watchPublishedTables(postgres);
  return postgres;
}
