// How fast the embedded services answer the client library, and how much memory they need.

import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { SupabaseClient } from '@supabase/supabase-js';
import { createTestClient } from '../services/testing.ts';

const inFlight = 16;
const transactions = 10_000;

const dataDir = mkdtempSync(join(tmpdir(), 'corvelle-bench-'));
/**
 * The text runs through `-e`, without a script file, so the data folder is `process.argv[1]` and
 * not `[2]`. The child first sends its address; after that, "memory" is answered with a number of
 * bytes, and any other message stops it.
 */
const program = `
const { startServices } = await import(${JSON.stringify(new URL('../services/server.ts', import.meta.url).href)});
const services = await startServices({ dataDir: process.argv[1] });
process.send({ url: services.url });
process.on('message', async (message) => {
  if (message === 'memory') process.send(process.memoryUsage().rss);
  else { await services.stop(); process.exit(); }
});`;

const start = performance.now();
// A process of its own, so that the client's work isn't counted as the server's.
const server = spawn('node', ['--import', 'tsx', '--input-type=module', '-e', program, dataDir], {
  stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
});
/**
 * Hears only the next message, and one that arrives while nobody waits is lost. So ask and wait in
 * the same turn, one question at a time.
 */
const answer = async <Message>() => (await once(server, 'message'))[0] as Message;

/**
 * Keeps up to `inFlight` calls open: the workers share `next`, and since `next++` runs without a
 * pause between reading and counting, no index is handed out twice. With a count of 2000 done in
 * 4000 ms, the result is 500.
 */
async function perSecond(count: number, work: (index: number) => PromiseLike<unknown>) {
  let next = 0;
  const begin = performance.now();
  const worker = async () => {
    while (next < count) await work(next++);
  };
  await Promise.all(Array.from({ length: inFlight }, worker));
  return Math.round((count / (performance.now() - begin)) * 1000);
}

async function signUp(client: SupabaseClient, url: string): Promise<string> {
  const credentials = { email: 'bench@example.org', password: 'correct horse' };
  await client.auth.signUp(credentials);
  const key = readFileSync(join(dataDir, 'mailbox-key'), 'utf8');
  const mails = (await (await fetch(`${url}/mailbox.json?key=${key}`)).json()) as {
    text: string;
  }[];
  // The account is confirmed by visiting the first link in the newest listed mail. The request
  // itself is enough, so its redirect isn't followed.
  const link = mails[0]?.text.match(/https?:\S+/)?.[0];
  if (!link) throw new Error('No mail with a link came.');
  await fetch(link, { redirect: 'manual' });
  const { data, error } = await client.auth.signInWithPassword(credentials);
  if (error) throw error;
  return data.user.id;
}

/**
 * The clock has run since before the process was spawned, so this time includes starting Node and
 * loading the modules.
 */
const { url } = await answer<{ url: string }>();
console.log(`first start      ${Math.round(performance.now() - start)} ms`);
const client = createTestClient(url);
const user_id = await signUp(client, url);
const account = await client
  .from('finance_accounts')
  .insert({ user_id, name: 'Bench', type: 'wallet' })
  .select('id')
  .single()
  .throwOnError();

const row = (index: number) => ({
  user_id,
  account_id: account.data.id,
  amount: index + 1,
  type: 'expense',
  title: `Transaction ${index}`,
  date: '2026-01-31',
});
const table = () => client.from('finance_transactions');
const ids: string[] = [];

const inserts = await perSecond(2000, async (index) => {
  const { data } = await table().insert(row(index)).select('id').single().throwOnError();
  ids.push(data.id);
});
/**
 * The 2000 ids from the inserts serve 4000 reads, so each row is read twice: index 2000 starts
 * again at `ids[0]`.
 */
const reads = await perSecond(4000, (index) =>
  table()
    .select('*')
    .eq('id', ids[index % ids.length])
    .single()
    .throwOnError(),
);
console.log(`inserts          ${inserts} a second (wanted: 300)`);
console.log(`reads            ${reads} a second (wanted: 500)`);

// The timed inserts made rows 0 to 1999; sixteen batches of 500 fill up the rest.
for (let index = 2000; index < transactions; index += 500) {
  await table()
    .insert(Array.from({ length: 500 }, (_, at) => row(index + at)))
    .throwOnError();
}
const begin = performance.now();
// Every row has the same date, so only the order by id keeps rows from being repeated or skipped
// between pages. Both ends of a range count: 0 to 999 is one page of 1000.
for (let from = 0; from < transactions; from += 1000) {
  await table()
    .select('*, account:finance_accounts(name, color)')
    .order('date')
    .order('id')
    .range(from, from + 999)
    .throwOnError();
}
console.log(`read all ${transactions}   ${Math.round(performance.now() - begin)} ms`);
server.send('memory');
const memory = await answer<number>();
console.log(`memory           ${Math.round(memory / 1024 / 1024)} MB (wanted: under 700)`);

// The folder may go only once the server has ended, as its database lives there.
server.send('stop');
await once(server, 'exit');
rmSync(dataDir, { recursive: true });
