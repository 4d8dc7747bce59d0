import { isAndroidApp, isDesktopShell } from '../platform';
import { desktopShell, phoneShell } from '../platform/shells';
import { openNotification } from './inApp';
import { uniqueMoment } from './moment';

interface DeviceOptions {
  icon?: string;
  tag?: string;
  extra?: { url?: string | null; [detail: string]: unknown };
  [option: string]: unknown;
}

/** Android takes positive 32-bit numbers as ids. */
const MAX_PHONE_ID = 2 ** 31 - 1;
/** Timers stand still while a device sleeps, so a long wait is made of short ones that look at the clock. */
const LONGEST_WAIT_MS = 60_000;
/** Hidden tabs run their timers up to a minute late. After more than this the device has slept. */
const MOST_DELAY_MS = 2 * 60_000;

async function guarded<Result>(what: string, fallback: Result, run: () => Promise<Result>) {
  try {
    return await run();
  } catch (error) {
    console.error(`${what}:`, error);
    return fallback;
  }
}

const hasBrowserNotifications = () => 'Notification' in globalThis;

const requestPermissions = () =>
  guarded('Error requesting notification permissions', false, async () => {
    if (isAndroidApp()) return phoneShell().askForNotifications();
    if (isDesktopShell()) {
      const shell = desktopShell();
      return (await shell.notificationsGranted()) || shell.askForNotifications();
    }
    return hasBrowserNotifications() && (await Notification.requestPermission()) === 'granted';
  });

async function showInBrowser(
  title: string,
  { icon, ...options }: DeviceOptions & { body: string },
) {
  const shown = {
    ...options,
    // Inside the application icons go by name; the browser wants a picture.
    icon: icon && /[./]/.test(icon) ? icon : '/favicon.svg',
    data: options.extra,
  };
  try {
    const notification = new Notification(title, shown);
    notification.onclick = () => {
      window.focus();
      notification.close();
      if (options.extra?.url) openNotification({ url: options.extra.url });
    };
  } catch (error) {
    // Browsers on phones leave this to the background worker.
    const worker = await navigator.serviceWorker?.getRegistration();
    if (!worker) throw error;
    await worker.showNotification(title, shown);
  }
}

const showNow = (title: string, options: DeviceOptions & { body: string }) =>
  isDesktopShell() ? desktopShell().notify(title, options) : showInBrowser(title, options);

const send = (title: string, body: string, options: DeviceOptions = {}) =>
  guarded('Error sending notification', false, async () => {
    if (!(await requestPermissions())) return false;
    if (isAndroidApp()) {
      await phoneShell().schedule({
        id: (uniqueMoment() % MAX_PHONE_ID) + 1,
        title,
        body,
        at: new Date(Date.now() + 1000),
        actionTypeId: '',
        extra: null,
        ...options,
      });
    } else await showNow(title, { ...options, body });
    return true;
  });

const timers = new Map<number, ReturnType<typeof setTimeout>>();

function forgetTimer(id: number) {
  clearTimeout(timers.get(id));
  timers.delete(id);
}

function runAt(time: number, id: number, run: () => void) {
  forgetTimer(id);
  const wait = time - Date.now();
  const step = () => {
    timers.delete(id);
    if (wait > LONGEST_WAIT_MS) runAt(time, id, run);
    else run();
  };
  timers.set(id, setTimeout(step, Math.min(wait, LONGEST_WAIT_MS)));
}

async function showReminder(title: string, body: string, tag: string) {
  if (!isDesktopShell() && !(hasBrowserNotifications() && Notification.permission === 'granted'))
    return;
  await guarded('scheduleAt error', undefined, () => showNow(title, { body, tag }));
}

/** Every open tab has the same reminders. The first whose timer ends shows it; its lock stops the others. */
async function inOneTab(id: number, show: () => Promise<void>) {
  const locks = globalThis.navigator?.locks;
  if (!locks) return show();
  await locks.request(`reminder_${id}`, { ifAvailable: true }, async (lock) => {
    if (!lock) return;
    await show();
    await new Promise((resolve) => setTimeout(resolve, MOST_DELAY_MS));
  });
}

const scheduleAt = (date: Date, title: string, body: string, id: number, tag = '') =>
  guarded<number | null>('scheduleAt error', null, async () => {
    if (!(date.getTime() > Date.now())) return null;
    if (isAndroidApp()) {
      if (!(await requestPermissions())) return null;
      await phoneShell().schedule({ id, title, body, at: date, extra: { tag } });
    } else {
      runAt(date.getTime(), id, () => {
        // The reminder says how soon something begins, which isn't true any more.
        if (Date.now() - date.getTime() > MOST_DELAY_MS) return;
        void inOneTab(id, () => showReminder(title, body, tag));
      });
    }
    return id;
  });

const cancelIds = (ids: readonly number[]) =>
  guarded('cancelIds error', undefined, async () => {
    ids.forEach(forgetTimer);
    if (isAndroidApp() && ids.length > 0) await phoneShell().cancelScheduled([...ids]);
  });

/**
 * Notifications of the operating system, in whichever shell the application runs. Nothing here ever
 * throws. In browsers and on the desktop, scheduled ones live as long as the page.
 */
export const NotificationService = { requestPermissions, send, scheduleAt, cancelIds };
