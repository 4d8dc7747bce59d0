/** The cache keeps the list of the present release's files under this address. */
const LIST = '/files-in-charge.json';

/** Keeps the files of this release and of the last one, which an open page may still need without a connection. */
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

/** Fetches this release's files again, and once it has them all, deletes everything else from the caches. */
export async function renewFiles(cacheName: string, current: string[]): Promise<void> {
  const cache = await caches.open(cacheName);
  await cache.addAll(current.map((url) => new Request(url, { cache: 'reload' })));
  const others = (await caches.keys()).filter((name) => name !== cacheName);
  await Promise.all([cache.delete(LIST), ...others.map((name) => caches.delete(name))]);
  await forgetOldFiles(cacheName, current);
}
