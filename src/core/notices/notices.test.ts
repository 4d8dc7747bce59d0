// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { NotificationService, useNotificationStore } from '.';

const DAY = 24 * 60 * 60_000;

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-03-10T12:00:00Z') });
});
afterEach(() => {
  vi.useRealTimers();
});

test('the history keeps the newest fifty, each once', () => {
  const { addNotification, getUnreadCount, markAsRead } = useNotificationStore.getState();
  for (let n = 0; n <= 50; n += 1) addNotification({ id: `n${n}`, title: String(n) });
  addNotification({ id: 'n50', title: 'again' });
  markAsRead('n50');

  const { notifications } = useNotificationStore.getState();
  expect(notifications).toHaveLength(50);
  expect([notifications[0]?.title, notifications.at(-1)?.title]).toEqual(['50', '1']);
  expect(getUnreadCount()).toBe(49);
  expect(JSON.parse(localStorage.getItem('corvelle_notifications_v1') ?? '')).toEqual(
    notifications,
  );
});

test('reminders wait as long as they must, and can be taken back', async () => {
  const shown = vi.fn();
  class Notification {
    static permission = 'granted';
    static requestPermission = async () => 'granted';
    constructor(title: string) {
      shown(title);
    }
  }
  vi.stubGlobal('Notification', Notification);
  const at = (days: number) => new Date(Date.now() + days * DAY);

  expect(await NotificationService.scheduleAt(at(-1), 'past', '', 1)).toBeNull();
  expect(await NotificationService.scheduleAt(at(60), 'term', '', 2)).toBe(2);
  await NotificationService.scheduleAt(at(30), 'dropped', '', 3);
  await NotificationService.cancelIds([3]);

  await vi.advanceTimersByTimeAsync(59 * DAY);
  expect(shown).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(DAY);
  expect(shown.mock.calls).toEqual([['term']]);
});

test('the phone gets numbers that it can take, a new one for each notification', async () => {
  const schedule = vi.fn(async (_notification: { id: number }) => {});
  vi.stubGlobal('corvellePhone', {
    platform: 'android',
    askForNotifications: async () => true,
    schedule,
  });
  await Promise.all([NotificationService.send('a', ''), NotificationService.send('b', '')]);
  const ids = schedule.mock.calls.map(([{ id }]) => id);
  expect(new Set(ids).size).toBe(2);
  for (const id of ids) expect(id > 0 && id < 2 ** 31).toBe(true);
});
