// Writes a document for each address that people open first. It says at once what the page needs, and
// holds what can be shown before the application runs.

import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { loadEnv } from 'vite';
import { config } from '../../src/core/config.ts';
import homeRoutes from '../../src/pages/home/routes.ts';
import { BAR_TEXTS, type PageRoute } from '../../src/shell/pageRoute.ts';
import { bundle } from './bundle.ts';
import { withContentPolicy } from './contentPolicy.ts';
import { filesOf, write } from './files.ts';
import { type Client, dashboardPage, loginPage, startPage } from './prerenderedPages.ts';
import { prerenderMarkup } from './prerenderMarkup.ts';

const legalTexts = ['locales/es/legal.json', 'locales/es/appInfo.json'];

const authTexts = ['locales/es/auth.json', 'locales/es/landing.json'];
const loginModules = ['src/pages/auth/Login.tsx', ...authTexts];

/** The modules that these pages load as soon as the application runs. */
const firstPages = {
  signup: ['src/pages/auth/SignUp.tsx', ...authTexts],
  terms: ['src/pages/public/Terms.tsx', ...legalTexts],
  privacy: ['src/pages/public/Privacy.tsx', ...legalTexts],
  cookies: ['src/pages/public/Cookies.tsx', ...legalTexts],
};

/**
 * Without such a route, or without texts on it, the page still gets the texts in `BAR_TEXTS`.
 */
const dashboardRoute = (homeRoutes as PageRoute[]).find(({ path }) => path === '/dashboard');
const dashboardModules = [
  'src/pages/home/Dashboard.tsx',
  ...[...BAR_TEXTS, ...(dashboardRoute?.texts ?? [])].map((name) => `locales/es/${name}.json`),
];

/** Several files import the whole stylesheet, so the manifest lists it under a hashed key. */
function allStylesOf({ manifest }: Client): string {
  // The key is returned, not the file, because `filesOf` looks modules up by their manifest key.
  const key = Object.keys(manifest).find((one) =>
    /\/allStyles-.+\.css$/.test(manifest[one]?.file ?? ''),
  );
  if (!key) throw new Error('The build has no file for allStyles.css');
  return key;
}

const linkTo = (file: string) =>
  file.endsWith('.css')
    ? `<link rel="stylesheet" crossorigin href="/${file}">`
    : `<link rel="modulepreload" crossorigin href="/${file}">`;

/**
 * Adds links for what the modules need beyond the files of `index.html`. If a page and the entry
 * share a chunk, it is in `known` and gets no second link.
 */
function withLinks({ shell, manifest }: Client, modules: string[]): string {
  const known = filesOf(manifest, 'index.html');
  const files = new Set(modules.flatMap((module) => [...filesOf(manifest, module)]));
  const links = [...files].filter((file) => !known.has(file)).map(linkTo);
  return shell.replace('</head>', `${links.join('')}</head>`);
}

/**
 * Must run before the pages are written: it reads the `index.html` of the build, which
 * `writePages` replaces with the start page at its end.
 */
async function readClient(folder: string): Promise<Client> {
  const read = (file: string) => readFile(join(folder, file), 'utf8');
  const theme = await bundle('public/theme.js');
  // The theme script goes inline through a function, since `replace` would interpret `$` sequences
  // in a plain string.
  const shell = (await read('index.html'))
    .replace(/<!--.*?-->\s*/g, '')
    .replace('<script src="/theme.js"></script>', () => `<script>${theme}</script>`);
  return { folder, shell, manifest: JSON.parse(await read('.vite/manifest.json')) };
}

export async function writePages(folder: string) {
  const client = await readClient(folder);
  const markup = await prerenderMarkup();
  // `||` rather than `??`, so that a setting of nothing but spaces also falls back to the
  // configured host.
  const mapHost = loadEnv('production', '.').VITE_MAP_HOST?.trim() || config.mapHost;
  // Every page goes through here, so that its policy is derived from the final HTML, inline
  // scripts included.
  const writePage = (file: string, html: string) =>
    write(folder, file, withContentPolicy(html, mapHost));
  const watch = await bundle('src/pages/prerender/watchScripts.ts');
  // `$&` stands for the matched text, which puts the watching script directly before the first
  // module script and keeps that tag.
  const startingPage = (modules: string[]) =>
    withLinks(client, modules).replace('<script type="module"', `<script>${watch}</script>$&`);
  for (const [path, modules] of Object.entries(firstPages)) {
    await writePage(`${path}/index.html`, startingPage(modules));
  }
  // With the key of allStyles among the modules, `stylesFor` finds the whole stylesheet and reads
  // that one alone.
  const dashboard = await dashboardPage(client, markup.dashboard, [
    ...dashboardModules,
    allStylesOf(client),
  ]);
  await writePage('dashboard/index.html', dashboard);
  await writePage('login/index.html', await loginPage(client, markup.login, loginModules));
  // No modules are named, so this is the plain shell with the watching script, without links for a
  // particular page.
  await writePage('app.html', startingPage([]));
  await writePage('index.html', await startPage(client, markup.landing));
}
