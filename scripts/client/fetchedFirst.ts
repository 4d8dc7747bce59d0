import type { Plugin } from 'vite';

const PRELOAD = 'const link = document.createElement("link");';
const IMPORT = 'let promise = Promise.resolve();';

/**
 * Changes what Vite runs for each `import()` of a part. It would let the browser preload the part's scripts, and
 * browsers remember one that the line has lost: neither it nor any script that needs it could be imported until the
 * page is loaded anew. So all are fetched into the browser's cache first. An application that shows the client under
 * an address of its own has the files, and may not be able to `fetch` them. So has the service worker that the page
 * was loaded with.
 */
export const fetchedFirst = (): Plugin => ({
  name: 'fetched-first',
  apply: 'build',
  transform: {
    filter: { id: /vite\/preload-helper/ },
    handler(code) {
      if (![PRELOAD, IMPORT].every((text) => code.includes(text))) {
        throw new Error('Vite preloads scripts in another way now');
      }
      return [
        `import { fetchScript } from '/src/core/platform/loadPart.ts';`,
        // A worker that takes over later may be of another release, and lack this page's scripts.
        `const worker = navigator.serviceWorker?.controller;`,
        code
          // Vite names no files for a part that consists of a single one.
          .replace(
            IMPORT,
            `${IMPORT}
             const own = /import\\(\\W*([\\w.-]+\\.js)/.exec(baseModule);
             if (own && !deps?.length) deps = ['assets/' + own[1]];`,
          )
          // Beside the script that asks, since that may have come from another address of the folder.
          .replace(
            PRELOAD,
            `const isStored = worker && worker === navigator.serviceWorker.controller;
             if (!isCss && !isStored && location.protocol.startsWith('http')) {
               return fetchScript(new URL(dep.pathname.split('/').pop(), import.meta.url).href);
             }
             ${PRELOAD}`,
          ),
      ].join('\n');
    },
  },
});
