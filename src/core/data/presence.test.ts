// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { acquirePresenceChannel, releasePresenceChannel } from './presence';
import { realtime } from './realtime';

type Listener = (event?: unknown) => void;

/** The listeners that the service would call, by kind of event. */
let service: Record<string, Listener>;
let removed: number;

beforeEach(() => {
  vi.useFakeTimers();
  service = {};
  removed = 0;
  vi.spyOn(realtime, 'channel').mockImplementation(() => {
    const channel = {
      // Keeps one listener per event, which is enough: the room registers each kind once, then
      // replaces `on`, so holders' callbacks never get here.
      on(_type: string, { event }: { event: string }, listener: Listener) {
        service[event] = listener;
        return channel;
      },
      subscribe: vi.fn(),
      untrack: vi.fn(),
    };
    return channel as never;
  });
  vi.spyOn(realtime, 'removeChannel').mockImplementation(async () => {
    removed += 1;
    return 'ok';
  });
});

afterEach(() => {
  // Fires a pending closing timer while the timers are still fake, so that the next test finds no
  // room left over.
  vi.runAllTimers();
  vi.useRealTimers();
});

test('holders share one room, which closes after the last of them', () => {
  const first = acquirePresenceChannel();
  expect(acquirePresenceChannel()).toBe(first);
  releasePresenceChannel();
  releasePresenceChannel();
  // The next page joins at the same moment.
  expect(acquirePresenceChannel()).toBe(first);
  // The new holder has cancelled the closing, so no timer is left to fire.
  vi.runAllTimers();
  expect(removed).toBe(0);

  releasePresenceChannel();
  // One release more than there are holders: the count stays at 0 and the timer starts afresh, so
  // the room is removed once.
  releasePresenceChannel();
  vi.runAllTimers();
  expect(removed).toBe(1);
  expect(acquirePresenceChannel()).not.toBe(first);
  releasePresenceChannel();
});

test('each holder hears of the room, whatever the others do', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue();
  const room = acquirePresenceChannel();
  acquirePresenceChannel();
  const broken = vi.fn(() => {
    throw new Error('broken');
  });
  const sync = vi.fn();
  const join = vi.fn();
  room.on('presence', { event: 'sync' }, broken);
  room.on('presence', { event: 'sync' }, sync).on('presence', { event: 'join' }, join);
  // A sync callback runs as soon as it is registered, a join callback only on its event.
  expect([sync, join].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);

  service.sync?.();
  service.join?.({ key: 'ana' });
  expect(sync).toHaveBeenCalledTimes(2);
  expect(join).toHaveBeenCalledExactlyOnceWith({ key: 'ana' });
  // `broken` threw at its registration and again at the sync, and `sync` still ran after it both
  // times.
  expect(error).toHaveBeenCalledTimes(2);

  // Takes away this callback alone and lowers the count from 2 to 1, so the room stays open.
  releasePresenceChannel(sync);
  service.sync?.();
  expect(sync).toHaveBeenCalledTimes(2);
  releasePresenceChannel();
});
