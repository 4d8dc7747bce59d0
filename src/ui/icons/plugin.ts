import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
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

function drawing(name: string): string | undefined {
  const [plain = name, fill = ''] = name.split(/(?=-fill$)/);
  const file = join(pictures, `${RENAMED[plain] ?? plain}${fill}.svg`);
  return existsSync(file) ? readFileSync(file, 'utf8').match(/ d="([^"]+)"/)?.[1] : undefined;
}

const drawingsOf = (names: Iterable<string>) =>
  Object.fromEntries(
    [...new Set(names)].sort().flatMap((name) => {
      const path = drawing(name);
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
  return drawingsOf([...names, ...filled]);
}

function catalogue() {
  const names = readdirSync(sources, { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.tsx?$/.test(file) && !/\.test\.|\.d\.ts$/.test(file))
    .flatMap((file) => Object.keys(iconsNamedIn(readFileSync(join(sources, file), 'utf8'))))
    .filter((name) => !name.endsWith('-fill'));
  return drawingsOf([...names, ...NAMES_FROM_DATA]);
}

/**
 * Gives each module the drawings of the icons it names: no font, no extra request, and the first screen
 * carries only its own. The catalogue of all of them is loaded when a row names another one.
 */
export function icons(): Plugin {
  return {
    name: 'icons',
    enforce: 'pre',
    resolveId: (id) => (id === CATALOGUE ? `\0${CATALOGUE}` : undefined),
    load: (id) =>
      id === `\0${CATALOGUE}` ? `export default ${JSON.stringify(catalogue())}` : undefined,
    transform(code, id) {
      const file = id.split('?')[0] ?? id;
      if (!file.startsWith(sources) || !/\.tsx?$/.test(file) || file.includes('/ui/icons/')) return;
      const found = iconsNamedIn(code);
      if (Object.keys(found).length === 0) return;
      return {
        code: `${code}\nimport { registerIcons as __icons } from ${JSON.stringify(registry)};\n__icons(${JSON.stringify(found)});\n`,
        map: null,
        // A component that nobody draws must not stay in a bundle for its icons.
        ...(/\/[A-Z]\w*\.tsx$/.test(file) && { moduleSideEffects: false }),
      };
    },
  };
}
