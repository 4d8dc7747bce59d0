import { readdirSync, readFileSync } from 'node:fs';
import type { PGlite } from '@electric-sql/pglite';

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

export const readMigrations = () =>
  readdirSync(new URL(folder, root))
    .filter((name) => name.endsWith('.sql'))
    .sort()
    .map((name) => readSql(`${folder}/${name}`));

/** In one transaction with its record, so that a file is either wholly there or not at all. */
async function applyOnce(postgres: PGlite, file: SqlFile, record: string, values: string[] = []) {
  try {
    await postgres.transaction(async (transaction) => {
      await transaction.exec(file.text);
      await transaction.query(record, values);
    });
  } catch (cause) {
    throw new Error(`${file.path}: ${(cause as Error).message}`, { cause });
  }
}

/** The hosted platform's own record, so that its tools read it too. */
const createRecord = `
  create schema if not exists supabase_migrations;
  create table if not exists supabase_migrations.schema_migrations (
    version text primary key, statements text[], name text
  );`;

export async function applyMigrations(postgres: PGlite): Promise<void> {
  const { rows } = await postgres.query(`select from pg_namespace where nspname = 'auth'`);
  if (!rows.length) await applyOnce(postgres, readPlatform(), 'select');
  await postgres.exec(createRecord);
  const { rows: applied } = await postgres.query<{ version: string }>(
    'select version from supabase_migrations.schema_migrations',
  );
  const known = new Set(applied.map(({ version }) => version));
  for (const file of readMigrations()) {
    const [, version = '', name = ''] = file.path.match(/([^/_]+)_?([^/]*)\.sql$/) ?? [];
    if (known.has(version)) continue;
    await applyOnce(
      postgres,
      file,
      'insert into supabase_migrations.schema_migrations (version, name) values ($1, $2)',
      [version, name],
    );
  }
}
