import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { chmod, link, mkdir, open, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { unusableData } from '../database/unusable.ts';

/** One key for each purpose, so that a link for a file is never a session, nor the other way round. */
export interface Secrets {
  sessions: Buffer;
  files: Buffer;
  console: string;
  mailbox: string;
}

function derive(master: Buffer): Secrets {
  const key = (purpose: string) => createHmac('sha256', master).update(purpose).digest();
  return {
    sessions: key('sessions'),
    files: key('files'),
    console: key('console').toString('hex'),
    mailbox: key('mailbox').toString('hex'),
  };
}

export function isSecret(given: string | null, secret: string): boolean {
  const [one, other] = [Buffer.from(given ?? ''), Buffer.from(secret)];
  return one.length === other.length && timingSafeEqual(one, other);
}

async function readMaster(file: string): Promise<Buffer | undefined> {
  try {
    return Buffer.from(await readFile(file, 'utf8'), 'hex');
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined;
    throw error;
  }
}

/** Linked into place when it is whole: a crash leaves either no secret or a good one. */
async function makeMaster(file: string): Promise<void> {
  const draft = `${file}.${process.pid}`;
  const handle = await open(draft, 'w', 0o600);
  await handle.writeFile(randomBytes(32).toString('hex'));
  await handle.sync();
  await handle.close();
  await link(draft, file).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'EEXIST') throw error;
  });
  await rm(draft);
}

/** The secrets of a data folder, made when it has none yet; without a folder they last for this run. */
export async function readSecrets(dataDir: string | undefined): Promise<Secrets> {
  if (!dataDir) return derive(randomBytes(32));
  const file = join(dataDir, 'secret');
  await mkdir(dataDir, { recursive: true, mode: 0o700 });
  if (!(await readMaster(file))) await makeMaster(file);
  await chmod(file, 0o600);
  const master = await readMaster(file);
  if (master?.length !== 32) throw unusableData(`The secret in ${file} is damaged.`);
  return derive(master);
}
