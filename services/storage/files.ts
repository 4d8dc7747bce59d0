/*
 * Keeps contents by name behind one interface, either in a map that lives as long as the process
 * or as one file per name in a folder. Callers need not know which they have, but must be ready
 * for both a buffer and a stream from `read`. On the disk a name is written once and then only
 * read or removed, and its age is taken from the file's modification time.
 */
import { mkdir, open, readdir, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import type { ReadableStream } from 'node:stream/web';

/** The contents of stored objects, each under a random name of ours: no path from outside gets here. */
export interface FileStore {
  write(name: string, content: Buffer): Promise<void>;
  read(name: string): Promise<Buffer | ReadableStream>;
  remove(names: string[]): Promise<void>;
  /** Names of contents that are older than the given milliseconds. */
  olderThan(age: number): Promise<string[]>;
}

export function createMemoryStore(): FileStore {
  const contents = new Map<string, Buffer>();
  return {
    write: async (name, content) => void contents.set(name, content),
    async read(name) {
      const content = contents.get(name);
      if (!content) throw new Error(`The content ${name} is missing.`);
      return content;
    },
    async remove(names) {
      for (const name of names) contents.delete(name);
    },
    olderThan: async () => [],
  };
}

export async function createDiskStore(folder: string): Promise<FileStore> {
  await mkdir(folder, { recursive: true, mode: 0o700 });
  return {
    async write(name, content) {
      // With `wx`, a second write under the same name fails instead of overwriting.
      const file = await open(join(folder, name), 'wx', 0o600);
      try {
        await file.writeFile(content);
        // `storeObject` writes the row right after this, so the bytes are flushed first.
        await file.sync();
      } finally {
        await file.close();
      }
    },
    async read(name) {
      const file = await open(join(folder, name));
      return Readable.toWeb(file.createReadStream());
    },
    async remove(names) {
      await Promise.all(names.map((name) => rm(join(folder, name), { force: true })));
    },
    async olderThan(age) {
      const names = await readdir(folder);
      const times = await Promise.all(
        names.map(async (name) => (await stat(join(folder, name)).catch(() => undefined))?.mtimeMs),
      );
      // A file that vanishes between `readdir` and `stat` has no time; it counts as new and is
      // left out.
      return names.filter((_, index) => (times[index] ?? Date.now()) < Date.now() - age);
    },
  };
}
