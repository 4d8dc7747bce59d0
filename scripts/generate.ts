// Tells the compiler the keys of every catalogue. Runs after `npm install` and before each check.

import { readdirSync, writeFileSync } from 'node:fs';

const lines = readdirSync(new URL('../locales/es/', import.meta.url))
  .filter((file) => file.endsWith('.json'))
  .map((file) => `  '${file.slice(0, -5)}': typeof import('../../../locales/es/${file}');\n`);

writeFileSync(
  new URL('../src/core/texts/catalogues.d.ts', import.meta.url),
  `// Written by scripts/generate.ts.\nexport interface Catalogues {\n${lines.join('')}}\n`,
);
