/*
 * Starts a Vite server without a port of its own, loads the page components through it and returns
 * their markup as strings. The components find a browser's globals because jsdom's are lent to
 * Node for that time.
 */
import { JSDOM } from 'jsdom';
import { createServer } from 'vite';

type Pages = typeof import('../../src/pages/prerender/markup.tsx');

/** Renders the first screens as a new device would, with the application's own components. */
export async function prerenderMarkup() {
  const { window } = new JSDOM('<html class="dark">', { url: 'http://localhost' });
  const device = {
    document: window.document,
    localStorage: window.localStorage,
    WebSocket: window.WebSocket,
  };
  // Must precede `ssrLoadModule`, as modules may read these globals while they load.
  Object.assign(globalThis, device);
  const vite = await createServer({
    server: { middlewareMode: true, hmr: false, watch: null },
    appType: 'custom',
    optimizeDeps: { noDiscovery: true },
    logLevel: 'warn',
  });
  try {
    const pages = (await vite.ssrLoadModule('/src/pages/prerender/markup.tsx')) as Pages;
    const login = async (language: 'es' | 'en') => {
      window.localStorage.setItem('app_language', language);
      return `<div lang="${language}">${await pages.loginMarkup(language)}</div>`;
    };
    // The two logins run in turn, since both set the language in the same storage.
    return {
      landing: pages.landingMarkup(),
      dashboard: pages.dashboardMarkup(),
      login: (await login('es')) + (await login('en')),
    };
  } finally {
    // Also runs after a failure, so neither the server nor the borrowed globals outlive the call.
    await vite.close();
    for (const name of Object.keys(device)) Reflect.deleteProperty(globalThis, name);
  }
}
