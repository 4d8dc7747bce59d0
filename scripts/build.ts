// Builds the client into dist/, or another folder.

import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { build } from 'vite';
import { buildWorkers } from './build-workers.ts';
import { compressFiles } from './client/compress.ts';
import { bringAssetsBack, setAssetsAside } from './client/earlierFiles.ts';
import { listLicenses } from './client/licenses.ts';
import { writePages } from './client/pages.ts';
import { writeSettings } from './client/settings.ts';

const folder = process.argv[2] ?? 'dist';

await setAssetsAside(folder);
await build({
  // Without the sizes of some hundred files; warnings and errors do show.
  logLevel: 'warn',
  build: { outDir: folder, emptyOutDir: false, manifest: true, license: listLicenses('client') },
});
await writePages(folder);
await buildWorkers(folder);
await compressFiles(folder);
await writeSettings(folder);
await bringAssetsBack(folder);
// While it stands there, the build isn't complete.
await rm(join(folder, '.vite'), { recursive: true });
// Prerendering has started timers of the application.
process.exit();
