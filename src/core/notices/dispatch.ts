import { categoryIcons, knownCategory, type NotificationCategory } from './categories';
import { NotificationService } from './deviceNotifications';
import { type NotificationAction, showInAppNotification } from './inApp';

interface Notice {
  title?: string;
  body?: string;
  icon?: string;
  category?: NotificationCategory | (string & {});
  url?: string | null;
  actions?: NotificationAction[];
  /** Also shows a notification of the operating system. */
  native?: boolean;
  accountEmail?: string | null;
}

/** Tells the user something inside the application, in the history and on the device. */
export function dispatchNotification({
  title = '',
  body = '',
  category = 'system',
  icon = categoryIcons[knownCategory(category)],
  url = null,
  actions = [],
  native = true,
  accountEmail = null,
}: Notice) {
  if (!title && !body) return;
  showInAppNotification({
    title,
    body,
    icon,
    category,
    url,
    actions,
    accountEmail,
    type: category,
  });
  if (native) void NotificationService.send(title, body, { icon, extra: { url, category } });
}
