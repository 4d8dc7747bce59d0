import { closeSync, fsyncSync, openSync } from 'node:fs';
import { open, readdir } from 'node:fs/promises';
import { join } from 'node:path';
import type { Extension, PGlite } from '@electric-sql/pglite';
import type { Engine } from './engine.ts';

/** Windows has no way to sync a folder, and doesn't need one. */
const syncsFolders = process.platform !== 'win32';

export function syncFolder(path: string): void {
  if (!syncsFolders) return;
  const descriptor = openSync(path, 'r');
  try {
    fsyncSync(descriptor);
  } finally {
    closeSync(descriptor);
  }
}

/** A new database is unpacked past PostgreSQL, which therefore doesn't sync it. */
export async function syncTree(folder: string): Promise<void> {
  const entries = await readdir(folder, { withFileTypes: true });
  const files = entries.filter((entry) => entry.isFile());
  const syncFiles = async () => {
    for (let entry = files.pop(); entry; entry = files.pop()) {
      const file = await open(join(folder, entry.name), 'r+');
      await file.sync().finally(() => file.close());
    }
  };
  await Promise.all(Array.from({ length: 8 }, syncFiles));
  for (const entry of entries) if (entry.isDirectory()) await syncTree(join(folder, entry.name));
  syncFolder(folder);
}

interface Stream {
  /** The real descriptor; folders have none. */
  nfd?: number;
  node: unknown;
}

interface NodeFileSystem {
  realPath(node: unknown): string;
  stream_ops: { fsync?(stream: Stream): number };
}

const wasiIoError = 29;

function addFsync(module: unknown): void {
  const { NODEFS: files } = module as { NODEFS: NodeFileSystem };
  files.stream_ops.fsync = ({ nfd, node }) => {
    try {
      if (nfd === undefined) syncFolder(files.realPath(node));
      else fsyncSync(nfd);
      return 0;
    } catch (error) {
      console.error(error);
      return wasiIoError;
    }
  };
}

/** Without it PostgreSQL's fsync does nothing. In place before the start, whose recovery syncs too. */
export const realFsync: Extension = {
  name: 'fsync',
  setup: async (_, options) => ({
    emscriptenOpts: { ...options, preRun: [...(options.preRun ?? []), addFsync] },
  }),
};

/**
 * After a panic, such as a full disk while it writes its log, PostgreSQL aborts. Here it would carry
 * on, and then hang or refuse every statement. So the thread ends on the spot, and a new one
 * recovers what was committed.
 */
export function endOnPanic(postgres: PGlite): void {
  Reflect.set(postgres.Module, 'onAbort', () => process.exit(1));
}

const mostLogBytes = 16 * 1024 * 1024;

/** There is no background process to do it: the log would grow for good, and with it a recovery. */
export async function checkpointIfDue({ run }: Engine): Promise<void> {
  const { rows } = await run([
    {
      text: 'select from pg_control_checkpoint() where pg_current_wal_insert_lsn() - redo_lsn > $1',
      values: [mostLogBytes],
    },
  ]);
  if (rows.length) await run([{ text: 'checkpoint' }]);
}
