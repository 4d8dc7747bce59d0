import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Manifest } from 'vite';
import { bundle } from './bundle.ts';
import { filesOf, write } from './files.ts';
import { usedStyles } from './usedStyles.ts';

const LANDING = 'src/pages/public/landing';

/** The application's own script and styles: the start page does without them. */
const APP_TAGS =
  /\s*<(script type="module"|link rel="(modulepreload|stylesheet)")[^>]*>(<\/script>)?/g;

/** The script comes once the page can be seen: nothing that is read waits for it. */
const afterPaint = (script: string) =>
  `new PerformanceObserver((_,o)=>{o.disconnect();import(${JSON.stringify(script)})}).observe({type:'paint',buffered:true})`;

async function stylesFor(markup: string, folder: string, manifest: Manifest): Promise<string> {
  const files = new Set([
    ...filesOf(manifest, 'index.html'),
    ...filesOf(manifest, `${LANDING}/Landing.tsx`),
  ]);
  const sheets = [...files].filter((file) => file.endsWith('.css'));
  const css = await Promise.all(sheets.map((file) => readFile(join(folder, file), 'utf8')));
  return usedStyles(css.join('\n'), markup);
}

async function writeScript(folder: string): Promise<string> {
  const script = await bundle(`${LANDING}/start.ts`);
  const hash = createHash('sha256').update(script).digest('hex').slice(0, 8);
  const file = `assets/start-${hash}.js`;
  await write(folder, file, script);
  return `/${file}`;
}

/** The start page itself, complete with its styles: it can be read as soon as this one file is there. */
export async function startPage(
  shell: string,
  markup: string,
  folder: string,
  manifest: Manifest,
): Promise<string> {
  const app = manifest['index.html'];
  const [script, style, first] = await Promise.all([
    writeScript(folder),
    stylesFor(markup, folder, manifest),
    bundle(`${LANDING}/first.ts`, {
      APP: JSON.stringify({
        script: `/${app?.file}`,
        styles: (app?.css ?? []).map((file) => `/${file}`),
      }),
    }),
  ]);
  const hiding = '.app-only #ready-page,#ready-page+#root{display:none}';
  const head = `<style>${style}${hiding}</style><script>${first}</script></head>`;
  const body = `<div id="ready-page">${markup}</div><div id="root"></div><script>${afterPaint(script)}</script>`;
  return shell
    .replace(APP_TAGS, '')
    .replace('</head>', () => head)
    .replace('<div id="root"></div>', () => body);
}
