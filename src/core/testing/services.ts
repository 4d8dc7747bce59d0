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
  await builtinEnvironments.jsdom.setup(globalThis, { jsdom: { url: services.url } });
  const { renderHook } = await import('@testing-library/react');
  const { QueryClientProvider } = await import('@tanstack/react-query');
  const { queryClient } = await import('../data');
  const { db } = await import('../database');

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
    /** From here on the page belongs to this user. */
    async signIn({ client }: TestUser) {
      const { data } = await client.auth.getSession();
      if (!data.session) throw new Error('The user has no session');
      queryClient.clear();
      await db.auth.setSession(data.session);
    },
  };
}
