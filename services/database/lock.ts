import { link, readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { unusableData } from './unusable.ts';

/**
 * The id of a process that has ended may have been reused, in a container even by the next start of
 * the same program. Linux tells when a process began.
 */
async function identify(pid: number): Promise<string> {
  const stat = await readFile(`/proc/${pid}/stat`, 'utf8').catch(() => '');
  const boot = await readFile('/proc/sys/kernel/random/boot_id', 'utf8').catch(() => '');
  // The second field, the program's name, may hold spaces itself.
  const fields = stat.slice(stat.lastIndexOf(')') + 2).split(' ');
  // A zombie has ended: only its parent hasn't noticed yet.
  const began = fields[0] === 'Z' ? 'ended' : (fields[19] ?? '');
  return [pid, began, boot.trim()].join(' ');
}

function isRunning(pid: number): boolean {
  try {
    process.kill(pid, 0);
    return true;
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM';
  }
}

async function isHeld(holder: string): Promise<boolean> {
  const pid = Number.parseInt(holder, 10);
  return pid > 0 && isRunning(pid) && (await identify(pid)) === holder;
}

/** Keeps every other process out of a data folder; gives the way to open it again. */
export async function lockFolder(dataDir: string): Promise<() => Promise<void>> {
  const file = join(dataDir, 'lock');
  const draft = `${file}.${process.pid}`;
  await writeFile(draft, await identify(process.pid));
  try {
    for (let attempt = 0; attempt < 3; attempt++) {
      try {
        await link(draft, file);
        return () => rm(file, { force: true });
      } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
      }
      const holder = await readFile(file, 'utf8').catch(() => '');
      if (await isHeld(holder)) break;
      await rm(file, { force: true });
    }
  } finally {
    await rm(draft, { force: true });
  }
  throw unusableData(`Corvelle is already running on the data in ${dataDir}.`);
}
