// Builds the client into dist/, or another folder.

import { build } from 'vite';
import { buildWorkers } from './build-workers.ts';
import { compressFiles } from './client/compress.ts';
import { writePages } from './client/pages.ts';

const folder = process.argv[2] ?? 'dist';

await build({ build: { outDir: folder, emptyOutDir: true, manifest: true } });
await writePages(folder);
await buildWorkers(folder);
await compressFiles(folder);
// Prerendering has started timers of the application.
process.exit();
