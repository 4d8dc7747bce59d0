/*
 * Finds a Chromium that can be run, and can install one when there is none. The search itself
 * changes nothing and may come back empty, while `needChromium` returns a path or ends the
 * process.
 */
import { spawnSync } from 'node:child_process';
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from '@playwright/test';

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

function isProgram(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** The browser named by CHROMIUM_PATH, else one on PATH, else the one that Playwright keeps. */
export function findChromium(): string | undefined {
  // Taken as it is, without a look at whether it can be run.
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH;
  const folders = (process.env.PATH ?? '').split(delimiter).filter(Boolean);
  // The name counts before the folder: `chromium` in the last folder on PATH wins over
  // `google-chrome` in the first.
  const places = names.flatMap((name) => folders.map((folder) => join(folder, name)));
  return [...places, chromium.executablePath()].find(isProgram);
}

function run(program: string, ...words: string[]): boolean {
  return spawnSync(program, words, { stdio: 'inherit' }).status === 0;
}

/** Finds a browser for the journeys, and installs one where there is none. */
export function needChromium(): string {
  const found = findChromium();
  if (found) return found;

  const debianRoot = process.getuid?.() === 0 && existsSync('/etc/debian_version');
  console.log('No Chromium found: installing one for the browser journeys.');
  // The outcome of the installation isn't looked at here, because the second search decides.
  if (debianRoot) run('apt-get', 'update', '-qq') && run('apt-get', 'install', '-y', 'chromium');
  else run('npx', 'playwright', 'install', 'chromium');

  const installed = findChromium();
  if (installed) return installed;
  console.error('The journeys need Chromium: install it, or name it in CHROMIUM_PATH.');
  process.exit(1);
}
