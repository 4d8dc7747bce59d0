// Both languages must say the same things: the same documents, keys and placeholders.

import { readdirSync, readFileSync } from 'node:fs';

/**
 * Sorted, because a translation may name them in another order: "{count} of {name}" and "{name}:
 * {count}" both give "{count} {name}". Repeated ones count each time.
 */
const placeholders = (text: string) => (text.match(/\{\w+\}/g) ?? []).sort().join(' ');

/** Every text of a document by its path. */
function texts(value: unknown, path = ''): [string, string][] {
  if (typeof value === 'string') return [[path, value]];
  // Arrays are walked like objects, with the index as key: `{"a": ["x"]}` in common.json gives
  // `common.a.0`. Numbers and booleans have no entries and drop out; null would throw.
  return Object.entries(value as object).flatMap(([key, inner]) =>
    texts(inner, path ? `${path}.${key}` : key),
  );
}

function read(language: string): Map<string, string> {
  const folder = new URL(`../locales/${language}/`, import.meta.url);
  const documents = readdirSync(folder).flatMap((file) =>
    texts(JSON.parse(readFileSync(new URL(file, folder), 'utf8')), file.replace('.json', '')),
  );
  return new Map(documents);
}

const spanish = read('es');
const english = read('en');
/**
 * A key that English lacks is compared with its own Spanish text, so it is reported once, as
 * lacking, and not again for its placeholders.
 */
const faults = [
  ...[...spanish.keys()].filter((key) => !english.has(key)).map((key) => `en lacks ${key}`),
  ...[...english.keys()].filter((key) => !spanish.has(key)).map((key) => `es lacks ${key}`),
  ...[...spanish]
    .filter(([key, text]) => placeholders(text) !== placeholders(english.get(key) ?? text))
    .map(([key]) => `${key} has other placeholders in English`),
];

for (const fault of faults) console.error(fault);
process.exit(faults.length ? 1 : 0);
