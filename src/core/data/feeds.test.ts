// @vitest-environment jsdom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { renderHook } from '@testing-library/react';
import { createElement } from 'react';
import { expect, test, vi } from 'vitest';
import { signInAs } from '../testing/tables';
import { useRealtimeInvalidation } from './feeds';

/**
 * Vitest moves `vi.mock` calls above the other code, so the object their factories use has to be
 * hoisted too.
 */
const channel = vi.hoisted(() => ({ on: vi.fn(), subscribe: vi.fn() }));
vi.mock('./realtime', () => ({
  realtime: { channel: () => channel, removeChannel: vi.fn(), setAuth: vi.fn() },
}));
vi.mock('../platform/idle', () => ({ whenPageIdle: async () => {} }));

test('every join makes the query stale, since changes may have been missed', async () => {
  // With a user, `loadChannel` skips its five-second wait, which is longer than the one second
  // that `waitFor` allows by default.
  signInAs('ana');
  const client = new QueryClient();
  renderHook(() => useRealtimeInvalidation('app_announcements', ['news']), {
    wrapper: ({ children }) => createElement(QueryClientProvider, { client }, children),
  });
  await vi.waitFor(() => expect(channel.subscribe).toHaveBeenCalled());
  const staleAfter = ['SUBSCRIBED', 'CHANNEL_ERROR', 'SUBSCRIBED'].map((status) => {
    // Setting data clears the stale mark, so each status is judged by itself: the error in the
    // middle gives false although the join before it gave true.
    client.setQueryData(['news'], []);
    // Calls the listener that the feed passed to `subscribe`, as the socket would.
    channel.subscribe.mock.lastCall?.[0](status);
    return client.getQueryState(['news'])?.isInvalidated;
  });
  expect(staleAfter).toEqual([true, false, true]);
});
