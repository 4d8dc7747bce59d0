/*
 * Compresses the text files of a finished build with Brotli and leaves the originals in place.
 */
import { readdir, readFile, writeFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';

const packable = new Set(['.css', '.html', '.js', '.json', '.svg', '.txt', '.webmanifest']);

/** Puts beside each text its tightest packing, for which no answer could wait. */
export async function packFiles(folder: string) {
  // A packed file ends in `.br`, which isn't in `packable`, so a second run replaces the packings
  // and doesn't pack them again.
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const files = entries.filter((entry) => entry.isFile() && packable.has(extname(entry.name)));
  await Promise.all(
    files.map(async ({ parentPath, name }) => {
      const file = join(parentPath, name);
      await writeFile(`${file}.br`, await promisify(brotliCompress)(await readFile(file)));
    }),
  );
}
