import type { PGlite } from '@electric-sql/pglite';

/** Enough to restore the largest backup that a request can carry. */
const mostBytes = 384 * 1024 * 1024;
const pageBytes = 64 * 1024;

/**
 * WebAssembly never gives memory back, and one short query can ask for gigabytes by repeating a
 * column or a row. While `isLimited`, PostgreSQL gets no more: it fails the statement with "out of
 * memory" and carries on.
 */
export function limitMemory(postgres: PGlite, isLimited: () => boolean): void {
  const memory = postgres.Module.wasmMemory;
  const grow = memory.grow.bind(memory);
  memory.grow = (pages) => {
    if (isLimited() && memory.buffer.byteLength + pages * pageBytes > mostBytes) {
      throw new RangeError('The statement needs too much memory');
    }
    return grow(pages);
  };
}
