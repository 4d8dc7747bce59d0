import { readLocal } from '../device/localValues';
import { openNotification, showInAppNotification } from '../notices/inApp';
import { isAndroidApp, isDesktopShell } from '../platform';
import { desktopShell } from '../platform/shells';
import { loadTexts, storedLanguage, translate } from '../texts';
import { isPushAvailable } from './available';
import {
  NOTIFICATION_CLICK,
  PUSH_RECEIVED,
  type PushPayload,
  toInApp,
  toPushAction,
} from './messages';
import { type DeviceType, deleteToken, saveToken } from './tokens';

const REFRESH_MS = 360 * 60_000;

/** "true" or "false" once the user has decided for this device. */
export const PUSH_ENABLED_KEY = 'push_notifications_enabled';

/** The messaging client is loaded only for users who have push messages. */
const webPush = () => import('./webPush');
const usesWebPush = () => !isAndroidApp() && isPushAvailable();

let currentToken: string | null = null;
let isListening = false;

async function saveTokenToDB(token: string, deviceType: DeviceType) {
  currentToken = token;
  try {
    await saveToken(token, deviceType);
  } catch (error) {
    console.error('No se pudo guardar el token FCM:', error instanceof Error && error.message);
  }
}

function receive(payload: PushPayload) {
  const notice = toInApp(payload, translate('user.push.title'));
  showInAppNotification(notice);
  if (!isDesktopShell()) return;
  desktopShell()
    .notify(notice.title ?? '', { body: notice.body ?? '' })
    .catch((error) => console.warn('Error sending notification:', error));
}

function followWorker({ data: message }: MessageEvent) {
  if (message?.type === PUSH_RECEIVED) receive(message.payload);
  if (message?.type !== NOTIFICATION_CLICK || !message.data?.url) return;
  const { url, ...action } = toPushAction(message.data);
  // The calendar opens the entry by itself when it is already shown.
  const isShown = new URL(url ?? '/', location.origin).pathname === location.pathname;
  if (!(isShown && message.data.eventId)) openNotification({ url, ...action });
}

async function refreshToken() {
  // Reading would make a new token.
  if (readLocal(PUSH_ENABLED_KEY) === 'false') return;
  try {
    const token = await (await webPush()).readToken();
    if (token && token !== currentToken) await saveTokenToDB(token, 'web');
  } catch (error) {
    console.warn('Failed to refresh web push token:', error);
  }
}

async function registerWeb() {
  try {
    const token = await (await webPush()).readToken();
    // This may have waited long for the first worker, and the user may have switched push off meanwhile.
    if (token && readLocal(PUSH_ENABLED_KEY) !== 'false') await saveTokenToDB(token, 'web');
  } catch (error) {
    console.warn('Could not retrieve web FCM token:', error);
  }
}

/** Resolves once the user has answered the browser's question, while the device is still being registered. */
async function initWeb(silent = true) {
  if (!usesWebPush()) return;
  try {
    if (!silent) await Notification.requestPermission();
  } catch (error) {
    console.error('Error during web push initialization:', error);
  }
  if (Notification.permission !== 'granted') return;
  if (!isListening) {
    isListening = true;
    void loadTexts(storedLanguage(), 'user');
    navigator.serviceWorker.addEventListener('message', followWorker);
    setInterval(refreshToken, REFRESH_MS);
  }
  void registerWeb();
}

async function initNative(silent = true) {
  try {
    await loadTexts(storedLanguage(), 'user');
    const { registerPhone } = await import('./phonePush');
    await registerPhone(silent, (token) => void saveTokenToDB(token, 'android'));
  } catch (error) {
    console.error('Error on native registration:', error);
  }
}

async function init(silent = true) {
  if (readLocal(PUSH_ENABLED_KEY) === 'false') return;
  await (isAndroidApp() ? initNative(silent) : initWeb(silent));
}

/** Without a worker this device has no token, and waiting for a worker would hold a sign-out up. */
async function mayHaveWebToken(): Promise<boolean> {
  if (!usesWebPush() || Notification.permission !== 'granted') return false;
  const worker = await navigator.serviceWorker.getRegistration();
  return Boolean(worker?.active);
}

/** A page that was opened without a connection hasn't read the token that the server may have. */
async function registeredToken(): Promise<string | null> {
  const isOff = readLocal(PUSH_ENABLED_KEY) !== 'true';
  if (currentToken || isOff || !(await mayHaveWebToken())) return currentToken;
  return (await webPush()).readToken();
}

/** To be awaited before a sign-out: the device must not go on showing the former user's messages. */
async function revokeCurrentDevice() {
  try {
    const token = await registeredToken();
    currentToken = null;
    if (token) await deleteToken(token);
  } catch (error) {
    console.warn('No se pudo revocar el token FCM:', error);
  }
}

async function disable() {
  await revokeCurrentDevice();
  try {
    if (await mayHaveWebToken()) await (await webPush()).forgetToken();
  } catch (error) {
    console.warn('No se pudo borrar el token del service worker:', error);
  }
}

export const pushService = {
  init,
  initWeb,
  initNative,
  saveTokenToDB,
  revokeCurrentDevice,
  disable,
};
