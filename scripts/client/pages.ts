// Writes a document for each address that people open first. It says at once what the page needs, and
// holds what can be shown before the application runs.

import { readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { Manifest } from 'vite';
import { bundle } from './bundle.ts';
import { filesOf, write } from './files.ts';
import { readyMarkup } from './readyMarkup.ts';
import { startPage } from './startPage.ts';

const legalTexts = ['locales/es/legal.json', 'locales/es/appInfo.json'];

/** The modules that these pages load as soon as the application runs. */
const firstPages = {
  login: ['src/pages/auth/Login.tsx', 'locales/es/auth.json'],
  signup: ['src/pages/auth/SignUp.tsx', 'locales/es/auth.json'],
  terms: ['src/pages/public/Terms.tsx', ...legalTexts],
  privacy: ['src/pages/public/Privacy.tsx', ...legalTexts],
  cookies: ['src/pages/public/Cookies.tsx', ...legalTexts],
  dashboard: ['src/pages/home/Dashboard.tsx', 'locales/es/dashboard.json'],
};

const linkTo = (file: string) =>
  file.endsWith('.css')
    ? `<link rel="stylesheet" crossorigin href="/${file}">`
    : `<link rel="modulepreload" crossorigin href="/${file}">`;

function withLinks(shell: string, modules: string[], manifest: Manifest): string {
  const known = filesOf(manifest, 'index.html');
  const files = new Set(modules.flatMap((module) => [...filesOf(manifest, module)]));
  const links = [...files].filter((file) => !known.has(file)).map(linkTo);
  return shell.replace('</head>', `${links.join('')}</head>`);
}

/** The picture of the form lies over the page until the form itself is there. */
async function withLogin(shell: string, markup: string): Promise<string> {
  const style = [
    '#ready-page{position:fixed;inset:0;z-index:1;overflow:hidden;background:var(--background)}',
    ':root[lang=en] #ready-page>[lang=es],:root:not([lang=en]) #ready-page>[lang=en]{display:none}',
  ].join('');
  const script = await bundle('src/pages/readyLogin.ts');
  const body = `<div id="root"></div><div id="ready-page" inert>${markup}</div><script>${script}</script>`;
  return shell
    .replace('</head>', () => `<style>${style}</style></head>`)
    .replace('<div id="root"></div>', () => body);
}

export async function writePages(folder: string) {
  const manifestFolder = join(folder, '.vite');
  const manifest: Manifest = JSON.parse(
    await readFile(join(manifestFolder, 'manifest.json'), 'utf8'),
  );
  const theme = await readFile(join(folder, 'theme.js'), 'utf8');
  const shell = (await readFile(join(folder, 'index.html'), 'utf8')).replace(
    '<script src="/theme.js"></script>',
    () => `<script>${theme}</script>`,
  );
  const ready = await readyMarkup();

  for (const [path, modules] of Object.entries(firstPages)) {
    const page = withLinks(shell, modules, manifest);
    const whole = path === 'login' ? await withLogin(page, ready.login) : page;
    await write(folder, `${path}/index.html`, whole);
  }
  await write(folder, 'app.html', shell);
  await write(folder, 'index.html', await startPage(shell, ready.landing, folder, manifest));
  await rm(manifestFolder, { recursive: true });
}
