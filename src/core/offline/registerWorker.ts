import { isDesktopShell } from '../platform';
import { whenPageIdle } from '../platform/idle';

/**
 * The worker fetches every file of the application, so it comes only when the page is there and at
 * rest. It carries push and background sync, too; the desktop shell needs push alone.
 */
export async function registerWorker(): Promise<void> {
  const workers = globalThis.navigator?.serviceWorker;
  if (!workers || !import.meta.env.PROD) return;
  await whenPageIdle();
  try {
    await workers.register(isDesktopShell() ? '/firebase-messaging-sw.js' : '/sw.js', {
      updateViaCache: 'none',
    });
  } catch (error) {
    console.warn('Service worker registration failed:', error);
  }
}
