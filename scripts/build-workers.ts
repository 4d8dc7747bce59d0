import { existsSync } from 'node:fs';
import { readdir } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import { getManifest } from 'workbox-build';
import { listLicenses, writeLicenses } from './client/licenses.ts';

const pathTo = (file: string) => fileURLToPath(new URL(`../${file}`, import.meta.url));

/** A site can have only one worker, `sw`, which imports these two scripts. */
const IMPORTED = ['sw-sync.ts', 'firebase-messaging-sw.ts'];

/** Builds the background workers into the client's folder, then the licences; `sw` learns which files to keep. */
export async function buildWorkers(folder = pathTo('dist')) {
  const sources = await readdir(pathTo('src/workers'));
  for (const name of sources) {
    if (/^sw-[^.]+\.ts$|-sw\.ts$/.test(name)) await buildWorker(folder, name);
  }

  const paths = {
    SHELL: JSON.stringify(existsSync(`${folder}/app.html`) ? 'app.html' : 'index.html'),
    WORKERS: JSON.stringify(IMPORTED.map(scriptOf)),
  };
  // The licences are among the files that `sw` keeps, and name its packages too.
  await buildWorker(folder, 'sw.ts', { ...paths, FILES: '[]' });
  await writeLicenses(folder);

  const { manifestEntries, warnings } = await getManifest({
    globDirectory: folder,
    globPatterns: ['**/*'],
    // Of the pages' own documents only that of the sign-in page shows something by itself; the workers'
    // scripts the browser keeps itself.
    globIgnores: [
      '**/*.{br,map}',
      '!(login)/**/index.html',
      ...['sw.ts', ...IMPORTED].map(scriptOf),
    ],
    // Names with a hash need no revision of their own.
    dontCacheBustURLsMatching: /\/?assets\/.*[-.][\w-]{8,}\.\w+$/,
    // Above the default of 2 MiB, a large file would be missing offline without a word.
    maximumFileSizeToCacheInBytes: 20 * 1024 * 1024,
  });
  for (const warning of warnings) console.warn(warning);

  await buildWorker(folder, 'sw.ts', { ...paths, FILES: JSON.stringify(manifestEntries) });
}

const scriptOf = (source: string) => source.replace(/\.ts$/, '.js');

async function buildWorker(folder: string, source: string, define: Record<string, string> = {}) {
  await build({
    configFile: false,
    logLevel: 'warn',
    resolve: { alias: { '@': pathTo('src') } },
    define: { 'process.env.NODE_ENV': '"production"', ...define },
    build: {
      outDir: folder,
      emptyOutDir: false,
      copyPublicDir: false,
      target: 'es2022',
      license: listLicenses(source),
      rolldownOptions: {
        input: pathTo(`src/workers/${source}`),
        output: { format: 'iife', entryFileNames: scriptOf(source) },
      },
    },
  });
}
