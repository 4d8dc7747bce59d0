import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

interface Package {
  name: string;
  version: string;
  /** Such as `MIT`. */
  identifier: string;
  text?: string;
}

/** The client holds content of these, but no module that the bundler would list. */
const COPIED = ['@material-symbols/svg-400', 'tailwindcss'];

const LISTS = '.vite/licenses';

/** Lets the bundler list the packages in this bundle. */
export const listLicenses = (bundle: string) => ({ fileName: `${LISTS}/${bundle}.json` });

async function readPackage(name: string): Promise<Package> {
  const read = (file: string) =>
    readFile(new URL(`../../node_modules/${name}/${file}`, import.meta.url), 'utf8');
  const { version, license } = JSON.parse(await read('package.json'));
  return { name, version, identifier: license, text: (await read('LICENSE')).trim() };
}

async function readList(file: string): Promise<Package[]> {
  return JSON.parse(await readFile(file, 'utf8'));
}

/** Adds the notices of all packages to `licenses.txt`, which has those that no package brings along. */
export async function writeLicenses(folder: string) {
  const lists = (await readdir(join(folder, LISTS))).map((file) => join(folder, LISTS, file));
  const packages = await Promise.all([...COPIED.map(readPackage), ...lists.map(readList)]);

  const namesByText = new Map<string, Set<string>>();
  for (const { name, version, identifier, text = identifier } of packages.flat()) {
    const names = namesByText.get(text) ?? new Set();
    namesByText.set(text, names.add(`${name} ${version}`));
  }
  const notices = [...namesByText].map(([text, names]) => `${[...names].join('\n')}\n\n${text}\n`);
  const file = join(folder, 'licenses.txt');
  await writeFile(file, [await readFile(file, 'utf8'), ...notices].join('\n\n'));
}
