export type { NotificationCategory } from './categories';
export { NotificationService } from './deviceNotifications';
export { dispatchNotification } from './dispatch';
export { type NotificationItem, useNotificationStore } from './history';
export {
  type InAppNotificationDetail,
  type NotificationAction,
  openNotification,
  type PushActionDetail,
  showInAppNotification,
} from './inApp';
export { showToast, type ToastDetail } from './toast';
export { restoreDeletedRow, showUndoToast } from './undo';
