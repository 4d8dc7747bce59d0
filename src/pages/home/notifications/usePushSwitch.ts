/*
 * Keeps an on/off choice for push messages in local storage and mirrors it in React state. Turning
 * it on stores the choice before the permission is asked for, so the switch moves at once; a
 * denial then stores it as off again, and otherwise the push service is started.
 */
import { useEffect, useState } from 'react';
import { readLocal, writeLocal } from '@/core/device/localValues';
import { showToast } from '@/core/notices/toast';
import { isAndroidApp } from '@/core/platform';
import { phoneShell } from '@/core/platform/shells';
import { PUSH_ENABLED_KEY, pushService } from '@/core/push';
import { translate } from '@/core/texts';

/**
 * Only the stored text 'false' means off, so a device without a stored choice starts as on.
 */
const isPushOn = () => readLocal(PUSH_ENABLED_KEY) !== 'false';

/** Asks for the permission. If it is denied, shows where it can be given. */
async function isDenied(): Promise<boolean> {
  if (isAndroidApp()) {
    const shell = phoneShell();
    const known = await shell.pushPermission();
    if ((known === 'prompt' ? await shell.askForPush() : known) !== 'denied') return false;
    shell.openAppSettings().catch((error) => console.warn('The settings did not open:', error));
    return true;
  }
  // Without a Notification object the chain gives undefined, and a dismissed prompt gives
  // 'default'; neither counts as denied.
  if ((await globalThis.Notification?.requestPermission()) !== 'denied') return false;
  const message = translate('notificationsSettings.enableInBrowser');
  showToast({ message, icon: 'settings', type: 'warning', duration: 4000 });
  return true;
}

/** Whether this device takes push messages. */
export function usePushSwitch() {
  const [isOn, setOn] = useState(isPushOn);
  useEffect(() => {
    const follow = () => setOn(isPushOn());
    window.addEventListener('push-permission-changed', follow);
    return () => window.removeEventListener('push-permission-changed', follow);
  }, []);

  const store = (next: boolean) => {
    writeLocal(PUSH_ENABLED_KEY, String(next));
    setOn(next);
  };

  const togglePushNotifications = async (next: boolean) => {
    store(next);
    if (!next) return pushService.disable();
    // A request that fails counts as not denied, so the choice stays on and init still runs.
    const denied = await isDenied().catch((error) => {
      console.warn('The permission could not be asked for:', error);
      return false;
    });
    return denied ? store(false) : pushService.init();
  };

  return [isOn, togglePushNotifications] as const;
}
