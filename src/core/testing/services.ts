import 'fake-indexeddb/auto';
import { createElement, type ReactNode } from 'react';
import { afterAll } from 'vitest';
import { builtinEnvironments } from 'vitest/runtime';
import { startTestServices, type TestUser } from '../../../services/testing.ts';

/**
 * A page in front of the real services, with a database of its own. To be awaited before anything of
 * the page is imported, in a test file of the ordinary environment: the services run in it, too.
 */
export async function openServicedPage() {
  const services = await startTestServices();
  const { fetch: reach, Blob, File, FormData } = globalThis;
  await builtinEnvironments.jsdom.setup(globalThis, { jsdom: { url: services.url } });
  // Requests are Node's own, and so must be the files they carry.
  Object.assign(globalThis, { Blob, File, FormData });
  let isConnected = true;
  globalThis.fetch = async (...request) => {
    if (isConnected) return reach(...request);
    throw new TypeError('Failed to fetch');
  };
  const { renderHook } = await import('@testing-library/react');
  const { QueryClientProvider } = await import('@tanstack/react-query');
  const { queryClient } = await import('../data');
  const { db } = await import('../data/database');
  const { configureOfflineSync, probeHealth } = await import('../offline');
  configureOfflineSync({ queryClient });

  const wrapper = ({ children }: { children: ReactNode }) =>
    createElement(QueryClientProvider, { client: queryClient }, children);

  afterAll(async () => {
    await db.auth.stopAutoRefresh();
    await services.stop();
  });

  return {
    ...services,
    /** Puts hooks on the page; `result.current` is what they gave last. */
    mount: <Result>(hooks: () => Result) => renderHook(hooks, { wrapper }),
    /** Cuts the page off the services, or connects it again and sends what it has kept. */
    async connect(again: boolean) {
      isConnected = again;
      await probeHealth();
    },
    /** From here on the page belongs to this user. */
    async signIn({ client }: TestUser) {
      const { data } = await client.auth.getSession();
      if (!data.session) throw new Error('The user has no session');
      queryClient.clear();
      await db.auth.setSession(data.session);
    },
  };
}
