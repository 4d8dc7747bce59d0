/*
 * Builds complete documents from the shell, prerendered markup and the manifest. Each page gets
 * only the styles its markup uses, inline, while the application's own tags are taken out and its
 * file addresses are handed to a bundled script instead. The start page puts its markup before the
 * application's root; login and dashboard share a layout that lays the markup over it.
 */
import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Manifest } from 'vite';
import type { AppFiles } from '../../src/pages/prerender/loadApp.ts';
import { bundle } from './bundle.ts';
import { filesOf, write } from './files.ts';
import { usedStyles } from './usedStyles.ts';

const LANDING = 'src/pages/public/landing';

export interface Client {
  folder: string;
  manifest: Manifest;
  /** The document that starts the application. */
  shell: string;
}

const addressOf = (file: string) => `/${file}`;

/** The application's files, and those that one page needs besides. */
function appFiles({ manifest }: Client, modules: string[]): AppFiles {
  const script = manifest['index.html']?.file ?? '';
  // Entry and page modules often share chunks; the set below lists each file once, in the order it
  // was found.
  const needed = ['index.html', ...modules].flatMap((module) => [...filesOf(manifest, module)]);
  const all = [...new Set(needed)];
  const isStyle = (file: string) => file.endsWith('.css');
  return {
    script: addressOf(script),
    styles: all.filter(isStyle).map(addressOf),
    modules: all.filter((file) => file !== script && !isStyle(file)).map(addressOf),
  };
}

/**
 * Reads the built stylesheets from the folder, so they must still be there, and reduces them to
 * what the markup can use.
 */
async function stylesFor({ folder, manifest }: Client, markup: string, modules: string[]) {
  const files = new Set(['index.html', ...modules].flatMap((one) => [...filesOf(manifest, one)]));
  const needed = [...files].filter((file) => file.endsWith('.css'));
  // It repeats the others.
  const whole = needed.filter((file) => file.includes('allStyles'));
  // If a sheet named allStyles is among them, it is read alone; otherwise the sheets are joined in
  // manifest order, on which the cascade depends.
  const sheets = whole.length > 0 ? whole : needed;
  const css = await Promise.all(sheets.map((file) => readFile(join(folder, file), 'utf8')));
  return usedStyles(css.join('\n'), markup);
}

/** Without the application's own script and styles: the page can be read as soon as this one file is there. */
const bare = (shell: string) =>
  shell.replace(
    /\s*<(script type="module"|link rel="(modulepreload|stylesheet)")[^>]*>(<\/script>)?/g,
    '',
  );

/**
 * The name holds a hash of the content, so a changed script gets a new address and a cached copy
 * of the old one is never taken for it.
 */
async function writeScript(folder: string): Promise<string> {
  const script = await bundle(`${LANDING}/start.ts`);
  const hash = createHash('sha256').update(script).digest('hex').slice(0, 8);
  const file = `assets/start-${hash}.js`;
  await write(folder, file, script);
  return addressOf(file);
}

export async function startPage(client: Client, markup: string): Promise<string> {
  const style = await stylesFor(client, markup, [`${LANDING}/Landing.tsx`]);
  // `APP` and `START` are handed over as JSON, which makes them valid literals in the script's
  // source.
  const first = await bundle(`${LANDING}/first.ts`, {
    APP: JSON.stringify(appFiles(client, [])),
    START: JSON.stringify(await writeScript(client.folder)),
  });
  // The root stays hidden for as long as the prerendered page stands directly before it. Taking
  // that element out of the document is enough to show the application.
  const hiding = '.app-only #prerendered-page,#prerendered-page+#root{display:none}';
  const head = `<style>${style}${hiding}</style><script>${first}</script></head>`;
  // Functions supply the replacements here and below, because markup, styles and scripts may
  // contain `$`, which has a meaning in a replacement string.
  return bare(client.shell)
    .replace('</head>', () => head)
    .replace('<div id="root">', () => `<div id="prerendered-page">${markup}</div><div id="root">`);
}

interface Picture {
  markup: string;
  style: string;
  /** The script after the markup: it starts the application, whose page then replaces the markup. */
  script: string;
}

/** The prerendered page lies over the application's own until that is rendered. */
async function picturedPage(client: Client, picture: Picture, modules: string[]): Promise<string> {
  const style = [
    await stylesFor(client, picture.markup, modules),
    '#prerendered-page{position:fixed;inset:0;z-index:1;overflow:hidden;background:var(--background)}',
    picture.style,
  ].join('');
  const script = await bundle(picture.script, { APP: JSON.stringify(appFiles(client, modules)) });
  // The script stands after the markup, so both the root and the prerendered elements exist when
  // it runs.
  const body = `<div id="root"></div><div id="prerendered-page">${picture.markup}</div><script>${script}</script>`;
  return bare(client.shell)
    .replace('</head>', () => `<style>${style}</style></head>`)
    .replace('<div id="root"></div>', () => body);
}

export async function loginPage(client: Client, markup: string, modules: string[]) {
  // The markup holds the form in both languages, and the `lang` of the root element decides which
  // is displayed: `en` hides the Spanish one, any other value or none hides the English one.
  const style =
    '#prerendered-page{overflow:auto}form.waiting::after{display:block;position:static;margin-top:1rem;animation-delay:0s}.app-only #prerendered-page,:root[lang=en] #prerendered-page>[lang=es],:root:not([lang=en]) #prerendered-page>[lang=en]{display:none}';
  const first = await bundle('src/pages/prerender/knownDevice.ts');
  const script = 'src/pages/prerender/login.ts';
  const page = await picturedPage(client, { markup, style, script }, modules);
  // `picturedPage` puts `</head>` back after its styles, so it can be replaced once more. The
  // script in the head runs before the body is parsed.
  return page.replace('</head>', () => `<script>${first}</script></head>`);
}

/**
 * `inert` keeps the picture of the dashboard from taking clicks or focus, since its controls
 * aren't those of the running application.
 */
export const dashboardPage = (client: Client, markup: string, modules: string[]) =>
  picturedPage(
    client,
    {
      markup: `<div inert>${markup}</div>`,
      style: [
        // Only the application knows whose avatar it is.
        '#prerendered-page [aria-expanded]{visibility:hidden}',
        // An ordinary start is over before anybody misses a spinner.
        '#prerendered-page .animate-fade-in{animation-delay:1s}',
      ].join(''),
      script: 'src/pages/prerender/dashboard.ts',
    },
    modules,
  );
