import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join, relative } from 'node:path';

const KEPT_MS = 30 * 24 * 3_600_000;

/** Says until when each file of an earlier release is kept. */
const LIST = 'assets/earlier.json';

async function filesIn(folder: string): Promise<string[]> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true }).catch(() => []);
  return entries
    .filter((entry) => entry.isFile())
    .map((entry) => relative(folder, join(entry.parentPath, entry.name)));
}

/** What a file names must be there before it: documents name scripts, and these name others. */
const rankOf = (file: string) => (file.startsWith('assets/') ? 0 : file.includes('.html') ? 2 : 1);

/**
 * Moves a finished build into the folder from which a server may be answering meanwhile: each file is replaced
 * at once. An open page still fetches the files of its own release, so these stay for 30 days.
 */
export async function replaceRelease(folder: string, build: string, now = Date.now()) {
  const built = await filesIn(build);
  const list = await readFile(join(folder, LIST), 'utf8').catch(() => '{}');
  const before: Record<string, number> = JSON.parse(list);
  const kept: Record<string, number> = {};
  const gone: string[] = [];
  for (const file of await filesIn(folder)) {
    const isOurs = !file.startsWith('.git/') && !join(folder, file).startsWith(join(build, '/'));
    if (!isOurs || built.includes(file) || file === LIST) continue;
    const until = file.startsWith('assets/') ? (before[file] ?? now + KEPT_MS) : 0;
    if (until < now) gone.push(file);
    else kept[file] = until;
  }

  for (const file of built.sort((one, other) => rankOf(one) - rankOf(other))) {
    await mkdir(dirname(join(folder, file)), { recursive: true });
    await rename(join(build, file), join(folder, file));
  }
  for (const file of gone) await rm(join(folder, file));
  await writeFile(join(folder, LIST), JSON.stringify(kept));
  await rm(build, { recursive: true });
}
