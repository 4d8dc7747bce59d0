// Builds the client into dist/, or another folder.

import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { build } from 'vite';
import { buildWorkers } from './build-workers.ts';
import { compressFiles } from './client/compress.ts';
import { listLicenses } from './client/licenses.ts';
import { writePages } from './client/pages.ts';
import { replaceRelease } from './client/replaceRelease.ts';
import { writeSettings } from './client/settings.ts';

const folder = process.argv[2] ?? 'dist';
const next = join(folder, '.next');

await build({
  // Without the sizes of some hundred files; warnings and errors do show.
  logLevel: 'warn',
  build: { outDir: next, emptyOutDir: true, manifest: true, license: listLicenses('client') },
});
await writePages(next);
await buildWorkers(next);
await compressFiles(next);
await writeSettings(next);
await rm(join(next, '.vite'), { recursive: true });
await replaceRelease(folder, next);
// Prerendering has started timers of the application.
process.exit();
