import { config } from '../config';
import { isAndroidApp } from '../platform';

/** Whether this device can get push messages at all; if not, nobody is to be asked about them. */
export function isPushAvailable(): boolean {
  if (isAndroidApp()) return true;
  const isConfigured = config.vapidKey !== '' && Object.values(config.messaging).every(Boolean);
  return (
    isConfigured &&
    'serviceWorker' in navigator &&
    'PushManager' in globalThis &&
    'Notification' in globalThis
  );
}
