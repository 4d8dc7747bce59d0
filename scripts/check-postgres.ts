// Applies the migrations to a throw-away stock PostgreSQL as the hosted platform would: by a role
// that owns the schema "public" but is no superuser.

import { spawnSync } from 'node:child_process';
import {
  chownSync,
  existsSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  realpathSync,
  rmSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, dirname, join } from 'node:path';

const versionsOf = (folder: string, below: string) =>
  existsSync(folder)
    ? readdirSync(folder)
        .sort((a, b) => b.localeCompare(a, undefined, { numeric: true }))
        .map((name) => join(folder, name, below))
    : [];

/** The folder of the server's programs; what stands on the path may be links into it. */
function findPrograms(): string | undefined {
  return [
    ...(process.env.PATH ?? '').split(delimiter),
    ...versionsOf('/usr/lib/postgresql', 'bin'),
    ...versionsOf('/opt/homebrew/opt', 'bin'),
    ...versionsOf('/usr/local/opt', 'bin'),
  ]
    .map((folder) => join(folder, 'postgres'))
    .filter((file) => existsSync(file))
    .map((file) => dirname(realpathSync(file)))
    .find((folder) => existsSync(join(folder, 'initdb')) && existsSync(join(folder, 'psql')));
}

const programs = findPrograms();
if (!programs) {
  console.error(
    'PostgreSQL was not found: install the package "postgresql" (version 15 or later).',
  );
  process.exit(1);
}

const folder = mkdtempSync(join(tmpdir(), 'corvelle-postgres-'));
const data = join(folder, 'data');
// The server refuses to run as root; this is "nobody".
const account = process.getuid?.() === 0 ? { uid: 65534, gid: 65534 } : {};
if (account.uid) chownSync(folder, account.uid, account.gid);

function run(program: string, words: string[], input?: string): void {
  const { status, stdout, stderr, error } = spawnSync(join(programs ?? '', program), words, {
    ...account,
    // The server's account may have no right to read the project.
    cwd: folder,
    input,
    encoding: 'utf8',
    // A server that starts keeps open whatever it inherits.
    stdio: program === 'pg_ctl' ? 'ignore' : 'pipe',
    env: { ...process.env, PGOPTIONS: '-c client_min_messages=warning' },
  });
  if (error) throw error;
  if (status !== 0) throw new Error(stderr || stdout || `${program} ended with ${status}.`);
}

const psql = ['-X', '-q', '-v', 'ON_ERROR_STOP=1', '-h', folder, '-d', 'postgres', '-U'];
const asPlatform = (text: string) => run('psql', [...psql, 'platform'], text);
function apply(file: string): void {
  try {
    run('psql', [...psql, 'postgres'], readFileSync(file, 'utf8'));
  } catch (error) {
    throw new Error(`${file} does not apply.`, { cause: error });
  }
}

const migrations = readdirSync('supabase/migrations')
  .filter((name) => name.endsWith('.sql'))
  .sort();
let failed = false;
try {
  run('initdb', ['-D', data, '-U', 'platform', '-A', 'trust', '-E', 'UTF8', '--locale=C', '-N']);
  const settings = `-k ${folder} -c listen_addresses= -c fsync=off -c wal_level=logical`;
  run('pg_ctl', ['start', '-w', '-D', data, '-o', settings, '-l', join(folder, 'log')]);

  asPlatform(`
    create role postgres login superuser createdb createrole replication bypassrls;
    grant all on database postgres to postgres;
    alter schema public owner to postgres;`);
  apply('services/database/platform.sql');
  // Accounts stay the platform's: migrations may use those tables, but not alter them.
  asPlatform(`
    alter role postgres nosuperuser;
    do $$ declare name regclass; begin
      for name in select oid from pg_class where relnamespace = 'auth'::regnamespace and relkind = 'r'
      loop execute format('alter table %s owner to platform; grant all on %1$s to postgres', name);
      end loop;
    end $$;`);
  for (const name of migrations) apply(`supabase/migrations/${name}`);
  console.log(`${migrations.length} migrations apply to a stock PostgreSQL.`);
} catch (error) {
  failed = true;
  const { message, cause } = error as Error;
  console.error(cause instanceof Error ? `${message}\n${cause.message}` : message);
} finally {
  if (existsSync(join(data, 'postmaster.pid'))) {
    run('pg_ctl', ['stop', '-w', '-m', 'immediate', '-D', data]);
  }
  rmSync(folder, { recursive: true });
}
process.exit(failed ? 1 : 0);
