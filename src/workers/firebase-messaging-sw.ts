/// <reference lib="webworker" />

import {
  addressOf,
  NOTIFICATION_CLICK,
  PUSH_RECEIVED,
  type PushData,
  type PushPayload,
} from '@/core/push/messages';

declare const self: ServiceWorkerGlobalScope;

const APP_NAME = 'Corvelle';

/** Fields that browsers know and the type library doesn't. */
interface ShownNotification extends NotificationOptions {
  vibrate: number[];
  timestamp: number;
  renotify: boolean;
}

// The worker reads messages itself, without the messaging library. That would show a message with a notification
// part on its own, in a different look, and a press on it would lead nowhere.
self.addEventListener('push', (event) => {
  const payload = readPayload(event.data);
  if (payload) event.waitUntil(receive(payload));
});

self.addEventListener('notificationclick', (event) => {
  event.notification.close();
  event.waitUntil(open(event.notification.data ?? {}));
});

function readPayload(data: PushMessageData | null): PushPayload | undefined {
  try {
    return data?.json() ?? undefined;
  } catch {
    return undefined;
  }
}

const openPages = () => self.clients.matchAll({ type: 'window', includeUncontrolled: true });

async function receive(payload: PushPayload) {
  const visible = (await openPages()).filter((page) => page.visibilityState === 'visible');
  // Only one page gets it: all pages share the history, where the notice would appear several times.
  const page = visible.find(({ focused }) => focused) ?? visible[0];
  if (page) page.postMessage({ type: PUSH_RECEIVED, payload });
  else await show(payload);
}

async function show({ notification = {}, data = {} }: PushPayload) {
  const title = notification.title || data.title || APP_NAME;
  const options: ShownNotification = {
    body: notification.body || data.body || '',
    icon: '/favicon.svg',
    badge: '/favicon.svg',
    tag: data.category || data.type || 'notification',
    data,
    vibrate: [120, 70, 120],
    timestamp: Date.now(),
    renotify: true,
    silent: false,
  };
  await self.registration.showNotification(title.replace(/^Corvelle:\s*/, ''), options);
}

async function open(data: PushData) {
  const page = (await openPages()).find(({ url }) => url.includes(self.registration.scope));
  if (page) {
    page.postMessage({ type: NOTIFICATION_CLICK, data });
    await page.focus();
  } else await self.clients.openWindow(addressOf(data));
}
