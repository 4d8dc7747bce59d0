/*
 * Opens a live feed on `app_users`, changes the user's row from outside the page and expects
 * exactly one change to arrive.
 */
import { expect, test, vi } from 'vitest';
import WebSocket from 'ws';
import { database, userPerTest } from '@/core/testing/services';

vi.stubGlobal('WebSocket', WebSocket);
vi.mock('../platform/idle', () => ({ whenPageIdle: async () => {} }));
/**
 * A static import would be evaluated before the stub above, so the module is loaded here instead.
 */
const { openFeed } = await import('./feeds');

const { user } = userPerTest();

test("a page's first feed hears of the user's own rows", async () => {
  const [onChange, onJoin] = [vi.fn(), vi.fn()];
  const close = openFeed('account', { table: 'app_users' }, onChange, onJoin);
  await vi.waitFor(() => expect(onJoin).toHaveBeenCalled(), 10_000);
  await database.asPlatform((sql) =>
    sql('update app_users set is_suspended = true where id = $1', [user.id]),
  );
  await vi.waitFor(() => expect(onChange).toHaveBeenCalledOnce(), 10_000);
  close();
}, 30_000);
