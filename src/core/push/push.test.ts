// @vitest-environment jsdom
import { expect, test, vi } from 'vitest';
import { writeLocal } from '../device/localValues';
import { PUSH_ENABLED_KEY, pushService } from '.';

/**
 * Calls of `vi.mock` are moved above the imports, so a mock that their factories share has to be
 * made with `vi.hoisted`.
 */
const readToken = vi.hoisted(() => vi.fn(async () => 'token'));
vi.mock('./webPush', () => ({ readToken, forgetToken: async () => {} }));
vi.mock('./available', () => ({ isPushAvailable: () => true }));

test('a device whose push messages were switched off asks for no new token', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('Notification', { permission: 'granted' });
  const serviceWorker = { addEventListener() {}, getRegistration: async () => undefined };
  vi.stubGlobal('navigator', { ...navigator, serviceWorker });
  await pushService.init();
  const sixHours = () => vi.advanceTimersByTimeAsync(6 * 3_600_000);
  await sixHours();
  // One read comes from `registerWeb` during `init`, the other from the `refreshToken` interval
  // after 360 minutes.
  expect(readToken).toHaveBeenCalledTimes(2);

  writeLocal(PUSH_ENABLED_KEY, 'false');
  await pushService.disable();
  await sixHours();
  // `disable` uses the token already held in memory, and the next interval returns early on
  // `false`.
  expect(readToken).toHaveBeenCalledTimes(2);
});
