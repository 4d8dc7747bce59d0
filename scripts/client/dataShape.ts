import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const isAboutData = (file: string) => /[\\/]data[\\/][\w.\\/]+\.ts$/.test(file);
const makesQuery = /\b(defineQuery|queryFn)\b/;

/** Changes with every source that decides what cached lists look like: the tables' types and whatever fetches. */
export function dataShape(folder: string): string {
  const hash = createHash('sha256');
  for (const file of readdirSync(folder, { recursive: true, encoding: 'utf8' }).sort()) {
    if (!/\.tsx?$/.test(file) || /\.test\.tsx?$/.test(file)) continue;
    const source = readFileSync(join(folder, file), 'utf8');
    if (isAboutData(file) || makesQuery.test(source)) hash.update(source);
  }
  return hash.digest('hex').slice(0, 12);
}
