/** Where the cache notes which files belong to the release in charge. */
const LIST = '/files-in-charge.json';

/** Keeps the files of this release and of the one before, which an open page may still need without a connection. */
export async function forgetOldFiles(cacheName: string, current: string[]): Promise<void> {
  const cache = await caches.open(cacheName);
  const noted = await cache.match(LIST);
  const previous: string[] = noted ? await noted.json() : [];
  const wanted = new Set([...current, ...previous, new URL(LIST, location.href).href]);
  for (const { url } of await cache.keys()) {
    if (!wanted.has(url)) await cache.delete(url);
  }
  await cache.put(LIST, new Response(JSON.stringify(current)));
}

/** Fetches the files of this version again, all or none, and then empties all caches of everything else. */
export async function renewFiles(cacheName: string, current: string[]): Promise<void> {
  const cache = await caches.open(cacheName);
  await cache.addAll(current.map((url) => new Request(url, { cache: 'reload' })));
  const others = (await caches.keys()).filter((name) => name !== cacheName);
  await Promise.all([cache.delete(LIST), ...others.map((name) => caches.delete(name))]);
  await forgetOldFiles(cacheName, current);
}
