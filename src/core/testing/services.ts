// Importing this gives a test file a jsdom page in front of the real services, with a database of its own.
// The file keeps the default environment (no `@vitest-environment`): the services run in it, too.

import 'fake-indexeddb/auto';
import { createElement, type ReactNode } from 'react';
import { afterAll, afterEach, beforeEach, vi } from 'vitest';
import { builtinEnvironments } from 'vitest/runtime';
import { startTestServices, type TestUser } from '../../../services/testing.ts';

export const services = await startTestServices();
export const { createUser, database } = services;

const { fetch: realFetch, Blob, File, FormData } = globalThis;
await builtinEnvironments.jsdom.setup(globalThis, { jsdom: { url: services.url } });
// `fetch` is Node's own and takes only Node's own files, not those of jsdom.
Object.assign(globalThis, { Blob, File, FormData });
let isConnected = true;
/** Like a browser, sends a request again when it found its connection closed: the server ends idle ones. */
globalThis.fetch = async (...request) => {
  if (!isConnected) throw new TypeError('Failed to fetch');
  return realFetch(...request).catch((error) => {
    if (!['ECONNRESET', 'UND_ERR_SOCKET'].includes(error.cause?.code)) throw error;
    return realFetch(...request);
  });
};

const { renderHook } = await import('@testing-library/react');
const { QueryClientProvider } = await import('@tanstack/react-query');
const { queryClient } = await import('../data');
const { db } = await import('../data/database');
const { exclusively } = await import('../device/locks');
const { configureOfflineSync, probeHealth } = await import('../offline');
configureOfflineSync({ queryClient });

afterAll(async () => {
  await db.auth.stopAutoRefresh();
  await services.stop();
});

const wrapper = ({ children }: { children: ReactNode }) =>
  createElement(QueryClientProvider, { client: queryClient }, children);

/** Renders hooks; `result.current` is what they returned last. */
export const mount = <Result>(hooks: () => Result) => renderHook(hooks, { wrapper });

/** A mutation hook as a plain async function. */
export const write = <Input, Result>(
  hook: () => { mutateAsync: (input: Input) => Promise<Result> },
) => mount(hook).result.current.mutateAsync;

/** Cuts the page off the services, or connects it again and sends what it has queued. */
export async function connect(again: boolean) {
  isConnected = again;
  await probeHealth();
  // The page may have begun to send it already.
  if (again) await exclusively('offline_replay', async () => {});
}

/** The database refuses these requests until the returned function is called. */
export const refuse = (method: string, table: string) =>
  spoil(method, table, async () =>
    Response.json({ code: '42501', message: 'Refused' }, { status: 403 }),
  );

/**
 * The services carry out these requests, but all answers except the first few (`answered`) are lost, until the
 * returned function is called.
 */
export const loseAnswers = (method: string, table: string, answered = 0) =>
  spoil(method, table, async (send) => {
    const answer = await send();
    if (answered-- > 0) return answer;
    throw new TypeError('Failed to fetch');
  });

function spoil(
  method: string,
  table: string,
  answer: (send: () => Promise<Response>) => Promise<Response>,
) {
  const { fetch } = globalThis;
  const spy = vi.spyOn(globalThis, 'fetch').mockImplementation((url, init) => {
    const send = () => fetch(url, init);
    return init?.method === method && String(url).includes(`/${table}`) ? answer(send) : send();
  });
  return () => spy.mockRestore();
}

/** Signs this user in on the page, in place of any other. */
export async function signIn({ client }: TestUser) {
  const { data } = await client.auth.getSession();
  if (!data.session) throw new Error('The user has no session');
  queryClient.clear();
  await db.auth.setSession(data.session);
}

let users = 0;

/** Signs in a new user before each test. The returned `user` is always that of the running test. */
export function userPerTest() {
  const user = {} as TestUser;
  beforeEach(async () => {
    await signIn(Object.assign(user, await createUser(`user${++users}`)));
  });
  afterEach(() => connect(true));

  /** The user's rows as the database has them; `columns` and `order` are SQL. */
  const stored = <Row = Record<string, unknown>>(
    columns: string,
    table: string,
    order = 'created_at',
  ) =>
    database.asPlatform((sql) =>
      sql<Row>(`select ${columns} from ${table} where user_id = $1 order by ${order}`, [user.id]),
    );
  return { user, stored };
}
