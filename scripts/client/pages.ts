// Writes a document for each address that people open first. They say at once what the page needs,
// and the start page's holds the page itself.

import { createHash } from 'node:crypto';
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { createServer, type Manifest } from 'vite';
import { bundle } from './bundle.ts';
import { usedStyles } from './usedStyles.ts';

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

const LANDING = 'src/pages/public/landing';

async function write(folder: string, file: string, text: string) {
  await mkdir(dirname(join(folder, file)), { recursive: true });
  await writeFile(join(folder, file), text);
}

/** A module's own files and those it can't run without. */
function filesOf(manifest: Manifest, module: string, found = new Set<string>()): Set<string> {
  const part = manifest[module];
  if (!part || found.has(part.file)) return found;
  found.add(part.file);
  for (const style of part.css ?? []) found.add(style);
  for (const needed of part.imports ?? []) filesOf(manifest, needed, found);
  return found;
}

const linkTo = (file: string) =>
  file.endsWith('.css')
    ? `<link rel="stylesheet" crossorigin href="/${file}">`
    : `<link rel="modulepreload" crossorigin href="/${file}">`;

async function readyMarkup(): Promise<string> {
  const vite = await createServer({
    server: { middlewareMode: true, hmr: false, watch: null },
    appType: 'custom',
    optimizeDeps: { noDiscovery: true },
    logLevel: 'warn',
  });
  try {
    const { landingMarkup } = await vite.ssrLoadModule(`/${LANDING}/ready.tsx`);
    return landingMarkup();
  } finally {
    await vite.close();
  }
}

/** The script comes once the page has been painted: nothing that can be read waits for it. */
const afterPaint = (script: string) =>
  `requestAnimationFrame(()=>setTimeout(()=>import(${JSON.stringify(script)})))`;

async function landingDocument(folder: string, shell: string, manifest: Manifest) {
  const entry = manifest['index.html'];
  const styles = [
    ...filesOf(manifest, 'index.html'),
    ...filesOf(manifest, `${LANDING}/Landing.tsx`),
  ].filter((file) => file.endsWith('.css'));
  const [markup, script, first, ...css] = await Promise.all([
    readyMarkup(),
    bundle(`${LANDING}/start.ts`),
    bundle(`${LANDING}/first.ts`, {
      APP: JSON.stringify({
        script: `/${entry?.file}`,
        styles: (entry?.css ?? []).map((file) => `/${file}`),
      }),
    }),
    ...[...new Set(styles)].map((file) => readFile(join(folder, file), 'utf8')),
  ]);
  const hash = createHash('sha256').update(script).digest('hex').slice(0, 8);
  const scriptFile = `assets/start-${hash}.js`;
  await write(folder, scriptFile, script);

  const style = [
    usedStyles(css.join('\n'), markup),
    '.app-only #ready-page,#ready-page+#root{display:none}',
  ].join('');
  return shell
    .replace(
      /\s*<(script type="module"|link rel="(modulepreload|stylesheet)")[^>]*>(<\/script>)?/g,
      '',
    )
    .replace('</head>', () => `<style>${style}</style><script>${first}</script></head>`)
    .replace(
      '<div id="root"></div>',
      () =>
        `<div id="ready-page">${markup}</div><div id="root"></div><script>${afterPaint(`/${scriptFile}`)}</script>`,
    );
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

  const known = filesOf(manifest, 'index.html');
  for (const [path, modules] of Object.entries(firstPages)) {
    const files = new Set(modules.flatMap((module) => [...filesOf(manifest, module)]));
    const links = [...files].filter((file) => !known.has(file)).map(linkTo);
    await write(folder, `${path}/index.html`, shell.replace('</head>', `${links.join('')}</head>`));
  }
  await write(folder, 'app.html', shell);
  await write(folder, 'index.html', await landingDocument(folder, shell, manifest));
  await rm(manifestFolder, { recursive: true });
}
