import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

const KEPT_MS = 30 * 24 * 3_600_000;

/** Lies among the assets, and says until when each file of an earlier release is kept. */
const LIST = 'earlier.json';
/** Where those files wait while the folder is built anew. */
const ASIDE = '.earlier';

/** Empties the folder for a new build, except for the assets, which it sets aside. */
export async function setAssetsAside(folder: string) {
  const aside = join(folder, ASIDE);
  await mkdir(aside, { recursive: true });
  const assets = join(folder, 'assets');
  for (const name of await readdir(assets).catch(() => [])) {
    await rename(join(assets, name), join(aside, name));
  }
  for (const name of await readdir(folder)) {
    if (name !== ASIDE && name !== '.git') await rm(join(folder, name), { recursive: true });
  }
}

/** An open page still fetches the files of its own release. So they stay for 30 days after the next one. */
export async function bringAssetsBack(folder: string, now = Date.now()) {
  const [aside, assets] = [join(folder, ASIDE), join(folder, 'assets')];
  const list = await readFile(join(aside, LIST), 'utf8').catch(() => '{}');
  const before: Record<string, number> = JSON.parse(list);
  const kept: Record<string, number> = {};
  const current = new Set([...(await readdir(assets)), LIST]);
  for (const name of await readdir(aside)) {
    const until = before[name] ?? now + KEPT_MS;
    if (current.has(name) || until < now) continue;
    kept[name] = until;
    await rename(join(aside, name), join(assets, name));
  }
  await writeFile(join(assets, LIST), JSON.stringify(kept));
  await rm(aside, { recursive: true });
}
