import type { InAppNotificationDetail, PushActionDetail } from '../notices/inApp';
import { inAppPath, isSafeHttpUrl } from '../security';

/** Everything in it is text; the server decides which fields it sends. */
export type PushData = Record<string, string | undefined>;

/** What the push service hands to the background worker. */
export interface PushPayload {
  notification?: { title?: string; body?: string };
  data?: PushData;
}

/** From the worker to an open page: a message that came while the user looks at it. */
export const PUSH_RECEIVED = 'PUSH_RECEIVED';
/** From the worker to an open page: the user pressed a notification. */
export const NOTIFICATION_CLICK = 'NOTIFICATION_CLICK';

const recipientOf = (data: PushData) => ({
  accountEmail: data.accountEmail || data.account_email || null,
  targetUserId: data.targetUserId || data.target_user_id || null,
});

/** The same message as a notice inside the application. */
export function toInApp(
  { notification = {}, data = {} }: PushPayload,
  defaultTitle = '',
): InAppNotificationDetail {
  return {
    title: notification.title || data.title || defaultTitle,
    body: notification.body || data.body || '',
    url: data.url || null,
    icon: data.icon || (data.type === 'announcement' ? 'campaign' : 'notifications'),
    category: data.category || data.channelId?.replace('_channel', '') || 'system',
    type: data.type || 'default',
    accentColor: data.accentColor || null,
    actionType: data.actionType || null,
    dynamicIsland: data.dynamic_island === 'true',
    ...recipientOf(data),
  };
}

/** Where a pressed notification leads; a calendar entry is named in the address. */
export function addressOf({ url, eventId }: PushData): string {
  const address = inAppPath(url) ?? (isSafeHttpUrl(url) ? url.trim() : '/');
  if (!eventId) return address;
  const [path = '/', ...fragment] = address.split('#');
  const named = `${path}${path.includes('?') ? '&' : '?'}eventId=${encodeURIComponent(eventId)}`;
  return [named, ...fragment].join('#');
}

export const toPushAction = (data: PushData): PushActionDetail => ({
  url: addressOf(data),
  ...recipientOf(data),
});
