export type { NotificationCategory } from './categories';
export { NotificationService } from './deviceNotifications';
export { dispatchNotification } from './dispatch';
export { useNotificationStore } from './history';
export {
  type InAppNotificationDetail,
  type NotificationAction,
  openNotification,
  type PushActionDetail,
  showInAppNotification,
} from './inApp';
export { showToast } from './toast';
export { showUndoToast } from './undo';
