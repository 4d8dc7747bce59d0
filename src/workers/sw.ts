/// <reference lib="webworker" />
import { CacheableResponsePlugin } from 'workbox-cacheable-response';
import { ExpirationPlugin } from 'workbox-expiration';
import { PrecacheController, type PrecacheEntry, PrecacheRoute } from 'workbox-precaching';
import { NavigationRoute, registerRoute } from 'workbox-routing';
import { CacheFirst } from 'workbox-strategies';
import { APP_FILES_CACHE, CLEAR_CACHES } from '@/core/offline/workerProtocol';
import { forgetOldFiles, renewFiles } from './oldFiles';

declare const self: ServiceWorkerGlobalScope;
/** Set by the build: the application's files, the page shell among them, and the other workers. */
declare const FILES: PrecacheEntry[];
declare const SHELL: string;
declare const WORKERS: string[];

const YEAR_S = 31_536_000;

/** Paths with their query that a browser may open as a page but that aren't pages of the application. */
const NO_PAGES = [
  /^\/(auth|rest|storage|realtime|functions)\/v1(\/|$)/,
  /^\/(api|routines|mailbox|-)([/?]|$)/,
  /^[^?]*\.\w+(\?|$)/,
];

importScripts(...WORKERS);

const files = new PrecacheController({ cacheName: APP_FILES_CACHE });
files.addToCacheList(FILES);

self.addEventListener('install', (event) => {
  files.install(event);
  void self.skipWaiting();
});

const fileKeys = () => [...files.getURLsToCacheKeys().values()];

self.addEventListener('activate', (event) => {
  event.waitUntil(forgetOldFiles(APP_FILES_CACHE, fileKeys()).then(() => self.clients.claim()));
});

self.addEventListener('message', (event) => {
  if (event.data !== CLEAR_CACHES) return;
  const answer = (error?: unknown) => event.ports[0]?.postMessage(error);
  event.waitUntil(renewFiles(APP_FILES_CACHE, fileKeys()).then(() => answer(), answer));
});

/** Some pages have documents of their own, such as `/login/index.html` for `/login`. */
const ownDocument = ({ url }: { url: URL }) => [new URL(`${url.pathname}/index.html`, url)];

registerRoute(new PrecacheRoute(files, { urlManipulation: ownDocument }));
registerRoute(new NavigationRoute(files.createHandlerBoundToURL(SHELL), { denylist: NO_PAGES }));

// A page that was open during an update goes on with the files it began with.
registerRoute(
  ({ url, sameOrigin }) => sameOrigin && url.pathname.startsWith('/assets/'),
  async ({ request }) => (await caches.match(request)) ?? fetch(request),
);

for (const { origin, cacheName, maxEntries } of [
  { origin: 'https://fonts.googleapis.com', cacheName: 'google-fonts-cache', maxEntries: 10 },
  { origin: 'https://fonts.gstatic.com', cacheName: 'google-fonts-webfonts', maxEntries: 30 },
]) {
  registerRoute(
    ({ url }) => url.origin === origin,
    new CacheFirst({
      cacheName,
      plugins: [
        new CacheableResponsePlugin({ statuses: [0, 200] }),
        new ExpirationPlugin({ maxEntries, maxAgeSeconds: YEAR_S }),
      ],
    }),
  );
}
