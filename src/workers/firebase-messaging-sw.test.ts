/*
 * Runs the worker's push and click handlers outside a browser. A stubbed `self` records the
 * listeners that the worker registers on import, and `fire` calls them with made-up events. Each
 * test sets `pages` to decide which windows the worker finds, then looks at the mocks to see
 * whether a page or the device was addressed.
 */
import { beforeEach, expect, test, vi } from 'vitest';

type Listener = (event: Record<string, unknown>) => void;

const listeners: Record<string, Listener> = {};
const showNotification = vi.fn();
const openWindow = vi.fn();
/**
 * The stubbed `matchAll` reads this variable at each call, so a test can replace the list between
 * two events.
 */
let pages: object[];

beforeEach(async () => {
  pages = [];
  vi.resetModules();
  vi.stubGlobal('self', {
    addEventListener: (type: string, listener: Listener) => {
      listeners[type] = listener;
    },
    registration: { scope: 'https://corvelle.test/', showNotification },
    clients: { matchAll: async () => pages, openWindow },
  });
  // The import comes after the stub because the worker registers its listeners while it is
  // evaluated.
  await import('./firebase-messaging-sw');
});

async function fire(type: string, event: object) {
  let done: unknown;
  // Keeps the promise that the worker hands to `waitUntil`, so that `fire` ends only when the
  // handler's work is done.
  listeners[type]?.({ ...event, waitUntil: (work: unknown) => (done = work) });
  await done;
}
const push = (payload: object) => fire('push', { data: { json: () => payload } });
const page = (visibilityState: string) => ({
  url: 'https://corvelle.test/finance',
  visibilityState,
  postMessage: vi.fn(),
  focus: vi.fn(),
});

test('a message is shown by the device, or by the page that is looked at', async () => {
  const payload = { notification: { title: 'Corvelle: Hola', body: 'Mundo' }, data: { url: '/x' } };
  pages = [page('hidden')];
  await push(payload);
  expect(showNotification).toHaveBeenCalledExactlyOnceWith(
    'Hola',
    expect.objectContaining({ body: 'Mundo', tag: 'notification', data: { url: '/x' } }),
  );

  const visible = page('visible');
  pages = [page('hidden'), visible];
  await push(payload);
  expect(showNotification).toHaveBeenCalledOnce();
  expect(visible.postMessage).toHaveBeenCalledWith({ type: 'PUSH_RECEIVED', payload });
});

test('a press goes to the open page, else opens one at the right place', async () => {
  const data = { url: '/calendar', eventId: '7' };
  const notification = { close: vi.fn(), data };
  await fire('notificationclick', { notification });
  expect(openWindow).toHaveBeenCalledExactlyOnceWith('/calendar?eventId=7');

  // A hidden page is enough for a press, unlike for a push: only its address has to contain the
  // scope.
  const open = page('hidden');
  pages = [open];
  await fire('notificationclick', { notification });
  expect(open.postMessage).toHaveBeenCalledWith({ type: 'NOTIFICATION_CLICK', data });
  expect(open.focus).toHaveBeenCalledOnce();
  expect(openWindow).toHaveBeenCalledOnce();
});
