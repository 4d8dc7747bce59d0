// What neither compiler nor linter sees: who may import whom, whether an icon exists, and what browsers
// offer to secure pages only.

import { readdirSync, readFileSync } from 'node:fs';
import { iconFaults } from './sources/icons.ts';
import { importFaults } from './sources/imports.ts';
import { parseSources } from './sources/parse.ts';
import { secureContextFaults } from './sources/secureContext.ts';

const folder = new URL('../src/', import.meta.url);
const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  .filter((file) => /\.tsx?$/.test(file))
  .map((file) => [file.replaceAll('\\', '/'), readFileSync(new URL(file, folder), 'utf8')]);

const sources = parseSources(Object.fromEntries(files));
const faults = [...importFaults(sources), ...iconFaults(sources), ...secureContextFaults(sources)];

for (const fault of faults) console.error(`src/${fault}`);
process.exit(faults.length ? 1 : 0);
