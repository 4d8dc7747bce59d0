/*
 * Lets a command on this machine change an account through the server that holds the data folder.
 * The server leaves its URL in a file there; the command reads that and the console secret from
 * the same folder, then posts the email and role. The server checks the secret, makes the change
 * and answers in plain text, which comes back as the message.
 */
import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { removeSecondFactor } from './auth/secondFactor.ts';
import { readJson } from './http/messages.ts';
import { isSecret, readSecrets, type Secrets } from './http/secrets.ts';
import { grantRole } from './roles.ts';
import type { Database } from './types.ts';

/** For the command line of this machine, while the running server holds the data folder. */
export const consolePath = '/-/account';

const addressFile = (dataDir: string) => join(dataDir, 'address');

export const noteAddress = (dataDir: string, url: string) => writeFile(addressFile(dataDir), url);
export const forgetAddress = (dataDir: string) => rm(addressFile(dataDir), { force: true });

/** Gives an account a role; without one, takes its second factor off. */
export const changeAccount = (database: Database, email: string, role?: string) =>
  role ? grantRole(database, email, role) : removeSecondFactor(database, email);

const hasSecret = ({ headers }: Request, secrets: Secrets) =>
  isSecret(headers.get('authorization'), `Bearer ${secrets.console}`);

export async function answerConsole(
  database: Database,
  secrets: Secrets,
  request: Request,
): Promise<Response> {
  // A wrong method and a wrong secret get the same 404, so the answer doesn't tell which it was.
  if (request.method !== 'POST' || !hasSecret(request, secrets)) {
    return new Response('Not found', { status: 404 });
  }
  const { email, role } = await readJson(request);
  try {
    return new Response(await changeAccount(database, String(email), role as string | undefined));
  } catch (error) {
    return new Response((error as Error).message, { status: 400 });
  }
}

/** Undefined when no server runs on this folder. */
export async function askRunningServer(
  dataDir: string,
  email: string,
  role?: string,
): Promise<{ done: boolean; message: string } | undefined> {
  const url = await readFile(addressFile(dataDir), 'utf8').catch(() => undefined);
  if (!url) return undefined;
  const { console } = await readSecrets(dataDir);
  // JSON leaves out an undefined role, and the server then takes the second factor off. A failed
  // connection, as to an address left behind by a killed server, counts as no running server.
  const response = await fetch(url + consolePath, {
    method: 'POST',
    headers: { authorization: `Bearer ${console}` },
    body: JSON.stringify({ email, role }),
  }).catch(() => undefined);
  return response && { done: response.ok, message: await response.text() };
}
