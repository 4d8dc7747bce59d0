/*
 * Tells callers which shell or kind of device the page runs in. The answers are functions, not
 * constants, because the desktop application may add its objects after the page has started, so
 * each call looks again.
 */
import { hasDesktopShell, phoneShell } from './shells';

export const APP_VERSION = '1.0.0';
export const APP_VERSION_LABEL = '1.0.0 (Build 1)';

export const isNativeApp = () => phoneShell().platform !== '';
export const isAndroidApp = () => phoneShell().platform === 'android';
export const isDesktopShell = () => hasDesktopShell();
export const isWebBrowser = () => !isAndroidApp() && !isDesktopShell();

export function isMobileDevice(): boolean {
  if (isNativeApp()) return true;
  const { userAgent = '', maxTouchPoints = 0 } = globalThis.navigator ?? {};
  if (/android|iphone|ipad|ipod|mobile/i.test(userAgent)) return true;
  // Tablets may call themselves desktop computers; those have no touch points.
  return maxTouchPoints > 1 && /macintosh/i.test(userAgent);
}
