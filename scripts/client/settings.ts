import { readFileSync } from 'node:fs';
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';

type Settings = Record<string, string | undefined>;

const given = (): Settings =>
  Object.fromEntries(Object.entries(process.env).filter(([name]) => name.startsWith('VITE_')));

const fileIn = (folder: string) => join(folder, '.settings.json');

/** The client holds them anyway, so they may lie beside it. */
export const writeSettings = (folder: string, settings = given()) =>
  writeFile(fileIn(folder), JSON.stringify(settings));

function readSettings(folder: string): Settings {
  try {
    return JSON.parse(readFileSync(fileIn(folder), 'utf8'));
  } catch {
    return {};
  }
}

/** The settings whose values now aren't those of the build, and whether a new build would lose one. */
export function compareSettings(folder: string) {
  const [now, built] = [given(), readSettings(folder)];
  const changed = Object.keys({ ...built, ...now }).filter(
    (name) => (now[name] ?? '') !== (built[name] ?? ''),
  );
  return { changed, wouldLose: changed.some((name) => now[name] === undefined) };
}
