export interface NotificationAction {
  id?: string;
  label?: string;
  title?: string;
  icon?: string;
  url?: string;
}

export interface InAppNotificationDetail {
  title?: string;
  body?: string;
  /** A path inside the application or a full address. */
  url?: string | null;
  icon?: string;
  category?: string;
  type?: string;
  actions?: NotificationAction[];
  /** The account the notice belongs to, when it may be another one than the signed-in user's. */
  accountEmail?: string | null;
  targetUserId?: string | null;
  /** These three come with push messages, for shells that render notices themselves. */
  accentColor?: string | null;
  actionType?: string | null;
  dynamicIsland?: boolean;
}

/** Shows a notice at the top of the screen and enters it in the history. */
export function showInAppNotification(detail: InAppNotificationDetail) {
  window.dispatchEvent(new CustomEvent('in-app-notification', { detail }));
}

export interface PushActionDetail {
  url?: string | null;
  accountEmail?: string | null;
  targetUserId?: string | null;
}

/** Opens the page to which a notice leads, after a switch to its account if that isn't the signed-in one. */
export function openNotification(detail: PushActionDetail) {
  window.dispatchEvent(new CustomEvent('push-action', { detail }));
}
