import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { basename, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';
import { NAMES_FROM_DATA, RENAMED } from './names.ts';

const pictures = join(
  dirname(createRequire(import.meta.url).resolve('@material-symbols/svg-400/package.json')),
  'rounded',
);
const sources = fileURLToPath(new URL('../..', import.meta.url));
const registry = fileURLToPath(new URL('./registry.ts', import.meta.url));
const CATALOGUE = 'virtual:icon-catalogue';
const ROUTE_ICONS = 'virtual:route-icons';

export function iconPath(name: string): string | undefined {
  const [plain = name, fill = ''] = name.split(/(?=-fill$)/);
  const file = join(pictures, `${RENAMED[plain] ?? plain}${fill}.svg`);
  return existsSync(file) ? readFileSync(file, 'utf8').match(/ d="([^"]+)"/)?.[1] : undefined;
}

const pathsOf = (names: Iterable<string>) =>
  Object.fromEntries(
    [...new Set(names)].sort().flatMap((name) => {
      const path = iconPath(name);
      return path ? [[name, path]] : [];
    }),
  );

/** Texts that are names of icons, in modules that speak of icons at all; a stray match costs 200 bytes. */
export function iconsNamedIn(code: string) {
  if (!/icon/i.test(code)) return {};
  const names = [...code.matchAll(/(['"`])([a-z0-9_]{2,40})\1/g)].flatMap(
    ([, , name]) => name ?? [],
  );
  const filled = /\bfilled\b/.test(code) ? names.map((name) => `${name}-fill`) : [];
  return pathsOf([...names, ...filled]);
}

const readSources = (isWanted: (file: string) => boolean) =>
  readdirSync(sources, { recursive: true, encoding: 'utf8' })
    .filter(isWanted)
    .map((file) => readFileSync(join(sources, file), 'utf8'));

function catalogue() {
  const names = readSources(
    (file) => /\.tsx?$/.test(file) && !/\.test\.|\btests[\\/]|\.d\.ts$/.test(file),
  )
    .flatMap((code) => Object.keys(iconsNamedIn(code)))
    .filter((name) => !name.endsWith('-fill'));
  return pathsOf([...names, ...NAMES_FROM_DATA]);
}

/** Route files load with every page, so their icons go to the page that shows them instead. */
const isRouteFile = (file: string) => basename(file) === 'routes.ts';

const routeIcons = () =>
  pathsOf(readSources(isRouteFile).flatMap((code) => code.match(/(?<=icon: ')\w+/g) ?? []));

const registering = (paths: object) =>
  `import { registerIcons as __icons } from ${JSON.stringify(registry)};\n__icons(${JSON.stringify(paths)});\n`;

/**
 * Gives each module the paths of the icons it names: no font, no extra request, and the first screen
 * carries only its own. The catalogue of all of them is loaded when a row names another one.
 */
export function icons(): Plugin {
  return {
    name: 'icons',
    enforce: 'pre',
    resolveId: (id) => (id === CATALOGUE || id === ROUTE_ICONS ? `\0${id}` : undefined),
    load(id) {
      if (id === `\0${CATALOGUE}`) return `export default ${JSON.stringify(catalogue())}`;
      return id === `\0${ROUTE_ICONS}` ? registering(routeIcons()) : undefined;
    },
    transform(code, id) {
      const file = id.split('?')[0] ?? id;
      if (!file.startsWith(sources) || !/\.tsx?$/.test(file) || file.includes('/ui/icons/')) return;
      const found = isRouteFile(file) ? {} : iconsNamedIn(code);
      if (Object.keys(found).length === 0) return;
      return {
        code: `${code}\n${registering(found)}`,
        map: null,
        // A component that nobody renders must not stay in a bundle for its icons.
        ...(/\/[A-Z]\w*\.tsx$/.test(file) && { moduleSideEffects: false }),
      };
    },
  };
}
