// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { NotificationService, useNotificationStore } from '.';

// The fake clock stands in for `Date` as well as for the timers, so `Date.now()` moves only when a
// test advances or sets it.
beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-10T12:00:00Z') });
});
afterEach(() => {
  vi.useRealTimers();
});

test('the history keeps the newest fifty, each once', () => {
  const { addNotification, getUnreadCount, markAsRead } = useNotificationStore.getState();
  // Ids `n0` to `n50` are 51 notices, one more than the history keeps, so `n0` drops out and `n1`
  // becomes the last.
  for (let n = 0; n <= 50; n += 1) addNotification({ id: `n${n}`, title: String(n) });
  // The id is already in the history: the first entry has to stay with its title '50', and the
  // length must not change.
  addNotification({ id: 'n50', title: 'again' });
  markAsRead('n50');

  const { notifications } = useNotificationStore.getState();
  expect(notifications).toHaveLength(50);
  expect([notifications[0]?.title, notifications.at(-1)?.title]).toEqual(['50', '1']);
  // Fifty are kept and one was marked as read, which leaves 49.
  expect(getUnreadCount()).toBe(49);
  // The copy on the device has to follow the last change too, here the read mark.
  expect(JSON.parse(localStorage.getItem('corvelle_notifications_v1') ?? '')).toEqual(
    notifications,
  );
});

describe('reminders', () => {
  // Counts from the clock at the moment of the call, so after `setSystemTime` the same number
  // means a later time.
  const at = (minutes: number) => new Date(Date.now() + minutes * 60_000);
  const shown = vi.fn();
  beforeEach(() => {
    class Notification {
      static permission = 'granted';
      static requestPermission = async () => 'granted';
      constructor(title: string) {
        shown(title);
      }
    }
    vi.stubGlobal('Notification', Notification);
    shown.mockClear();
  });

  test('wait as long as they must, and can be taken back', async () => {
    const { scheduleAt, cancelIds } = NotificationService;
    // A time that has passed gives null, a future one gives back the id, by which `cancelIds` can
    // drop the reminder.
    expect(await scheduleAt(at(-1), 'past', '', 1)).toBeNull();
    expect(await scheduleAt(at(600), 'class', '', 2)).toBe(2);
    await scheduleAt(at(300), 'dropped', '', 3);
    await cancelIds([3]);

    // This passes the cancelled reminder at minute 300 and stops one minute short of the one at
    // 600, so one that came early would be noticed too.
    await vi.advanceTimersByTimeAsync(599 * 60_000);
    expect(shown).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(shown.mock.calls).toEqual([['class']]);
  });

  test('are right after the device has slept: on time, or not at all', async () => {
    await NotificationService.scheduleAt(at(60), 'missed', '', 4);
    await NotificationService.scheduleAt(at(602), 'next', '', 5);
    // Timers stand still meanwhile.
    vi.setSystemTime(at(600));
    // The clock has jumped to minute 600 without running a timer. A single timer for all 602
    // minutes would still have them ahead of it, so 'next' appears within these three only if the
    // service looks at the clock again in between. 'missed' is nine hours late by then and has to
    // stay away.
    await vi.advanceTimersByTimeAsync(3 * 60_000);
    expect(shown.mock.calls).toEqual([['next']]);
  });

  test('are shown by one tab', async () => {
    const held = new Set<string>();
    const request = async (name: string, _: object, run: (lock: unknown) => Promise<void>) => {
      // Whoever finds the name taken gets null at once instead of waiting, as with the browser's
      // `ifAvailable`.
      if (held.has(name)) return run(null);
      held.add(name);
      await run({ name });
      held.delete(name);
    };
    vi.stubGlobal('navigator', { locks: { request } });
    await NotificationService.scheduleAt(at(5), 'class', '', 6);
    // The next import then builds the modules anew, with a state of their own like a second tab's,
    // while `held` and `shown` stay common to both.
    vi.resetModules();
    const otherTab = await import('.');
    await otherTab.NotificationService.scheduleAt(at(5), 'class', '', 6);
    await vi.advanceTimersByTimeAsync(10 * 60_000);
    expect(shown).toHaveBeenCalledOnce();
  });
});

test('the phone gets numbers that it can take, a new one for each notification', async () => {
  const schedule = vi.fn(async (_notification: { id: number }) => {});
  vi.stubGlobal('corvellePhone', {
    platform: 'android',
    askForNotifications: async () => true,
    schedule,
  });
  // Both are sent at the same instant of the fake clock, so ids made from the time alone would be
  // equal.
  await Promise.all([NotificationService.send('a', ''), NotificationService.send('b', '')]);
  const ids = schedule.mock.calls.map(([{ id }]) => id);
  expect(new Set(ids).size).toBe(2);
  // The ids must fit a signed 32-bit integer; the time in milliseconds, about 1.77 × 10^12 here,
  // would not.
  for (const id of ids) expect(id > 0 && id < 2 ** 31).toBe(true);
});
