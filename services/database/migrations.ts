/*
 * Brings a database up to date with the project's SQL files. Each file is cut into version, name
 * and checksum, and compared with the table `schema_migrations`; it runs if its version isn't
 * recorded there. The platform's SQL and the record table come before that, since the comparison
 * reads the table. Files run in the order in which they are given.
 */
import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import type { PGlite } from '@electric-sql/pglite';
import { unusableData } from './unusable.ts';

interface SqlFile {
  /** From the project's own folder, for messages. */
  path: string;
  text: string;
}

const root = new URL('../../', import.meta.url);
const folder = 'supabase/migrations';

const readSql = (path: string): SqlFile => ({
  path,
  text: readFileSync(new URL(path, root), 'utf8'),
});

export const readPlatform = () => readSql('services/database/platform.sql');

/**
 * Sorted as text, so 10_x.sql would come before 9_x.sql: numbers need equal lengths to run in
 * their order.
 */
export const readMigrations = () =>
  readdirSync(new URL(folder, root))
    .filter((name) => name.endsWith('.sql'))
    .sort()
    .map((name) => readSql(`${folder}/${name}`));

/** In one transaction with its record, so that a file is either wholly there or not at all. */
async function applyOnce(postgres: PGlite, file: SqlFile, record: string, values: string[] = []) {
  try {
    await postgres.transaction(async (transaction) => {
      // `exec` takes a file of many statements, `query` a single one with parameters.
      await transaction.exec(file.text);
      await transaction.query(record, values);
    });
  } catch (cause) {
    // The path goes in front because the database's message doesn't name the file. Its error code
    // is found on `cause` alone.
    throw new Error(`${file.path}: ${(cause as Error).message}`, { cause });
  }
}

/** The hosted platform's own record, so that its tools read it too; the checksum is ours. */
const createRecord = `
  create schema if not exists supabase_migrations;
  create table if not exists supabase_migrations.schema_migrations (
    version text primary key, statements text[], name text
  );
  alter table supabase_migrations.schema_migrations add column if not exists checksum text;`;

interface Applied {
  version: string;
  name: string;
  /** Null in a database from before checksums were kept. */
  checksum: string | null;
}

/**
 * A file always has a checksum; only a record can lack one.
 */
type Migration = SqlFile & Applied & { checksum: string };

function toMigration(file: SqlFile): Migration {
  // The version ends at the first underscore: 3_b.sql gives "3" and "b", 3.sql gives "3" and an
  // empty name.
  const [, version = '', name = ''] = file.path.match(/([^/_]+)_?([^/]*)\.sql$/) ?? [];
  // A checkout on Windows may have other line ends.
  const checksum = createHash('sha256').update(file.text.replaceAll('\r\n', '\n')).digest('hex');
  return { ...file, version, name, checksum };
}

function byVersion(migrations: Migration[]): Map<string, Migration> {
  const found = new Map<string, Migration>();
  for (const migration of migrations) {
    const other = found.get(migration.version);
    if (other) throw unusableData(`${migration.path} has the same number as ${other.path}.`);
    found.set(migration.version, migration);
  }
  return found;
}

function checkApplied({ version, name, checksum }: Applied, file: Migration | undefined): void {
  const applied = `${version}_${name}.sql`;
  if (!file) {
    throw unusableData(
      `The data was last used by a newer Corvelle: this one lacks ${folder}/${applied}. Update it.`,
    );
  }
  // Asked before the checksum, because another file mostly has another text too, and would be
  // reported as an edited one.
  if (file.name !== name) {
    throw unusableData(`${file.path} has the number of ${applied}, which was applied already.`);
  }
  if (checksum && checksum !== file.checksum) {
    throw unusableData(
      `${file.path} was changed after it had been applied. Undo that, and put the change into a new file.`,
    );
  }
}

/** Applies every file that is missing, also one that sorts before those already applied. */
export async function applyMigrations(postgres: PGlite, files = readMigrations()): Promise<void> {
  const migrations = byVersion(files.map(toMigration));
  const { rows } = await postgres.query(`select from pg_namespace where nspname = 'auth'`);
  // A bare `select` is valid and stores nothing: the platform file gets no record, and runs only
  // while the schema `auth` is missing.
  if (!rows.length) await applyOnce(postgres, readPlatform(), 'select');
  await postgres.exec(createRecord);
  const { rows: applied } = await postgres.query<Applied>(
    'select version, name, checksum from supabase_migrations.schema_migrations order by version',
  );
  // A loop of its own, so that one bad record refuses the whole list before any migration has run.
  for (const record of applied) checkApplied(record, migrations.get(record.version));

  for (const file of migrations.values()) {
    const { version, name, checksum } = file;
    const record = applied.find((one) => one.version === version);
    if (!record) {
      await applyOnce(
        postgres,
        file,
        `insert into supabase_migrations.schema_migrations (version, name, checksum)
         values ($1, $2, $3)`,
        [version, name, checksum],
      );
    } else if (!record.checksum) {
      // What was applied back then can't be compared any more, so the present text counts as
      // applied, and later edits are refused.
      await postgres.query(
        'update supabase_migrations.schema_migrations set checksum = $2 where version = $1',
        [version, checksum],
      );
    }
  }
}
