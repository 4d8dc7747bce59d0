// Tells the compiler the keys of every catalogue. Runs after `npm install` and before each check.

import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';

const lines = readdirSync(new URL('../locales/es/', import.meta.url))
  .filter((file) => file.endsWith('.json'))
  .map((file) => `  '${file.slice(0, -5)}': typeof import('../../../locales/es/${file}');\n`);

const target = new URL('../src/core/texts/catalogues.d.ts', import.meta.url);
const text = `// Written by scripts/generate.ts.\nexport interface Catalogues {\n${lines.join('')}}\n`;
// A new date on the file would make `npm start` build the client again.
if (!existsSync(target) || readFileSync(target, 'utf8') !== text) writeFileSync(target, text);
