/*
 * Checks what `ObjectStore` does when a transaction completes before its request is done. The
 * patched `get` passes on a substitute request that stays pending until after that moment, then
 * ends in success or in error, and the read must settle the same way.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { ObjectStore } from './indexedDb';

test.each([
  ['is still read', 'success'],
  ['can’t be read any more', 'error'],
] as const)('a large value that %s when its transaction is complete', async (_, outcome) => {
  const store = new ObjectStore(`large ${outcome}`, 'values');
  await store.set('list', ['rows']);
  const { get } = IDBObjectStore.prototype;
  vi.spyOn(IDBObjectStore.prototype, 'get').mockImplementation(function (
    this: IDBObjectStore,
    key,
  ) {
    const request = get.call(this, key);
    const late = {
      readyState: 'pending',
      error: new DOMException('Gone', 'DataError'),
      get result() {
        if (this.readyState === 'pending') throw new DOMException('', 'InvalidStateError');
        return request.result;
      },
    } as { -readonly [Key in keyof IDBRequest]: IDBRequest[Key] };
    // This listener runs before the store's own `oncomplete`, so the timer is needed: without it
    // the request would already be done there.
    this.transaction.addEventListener('complete', () =>
      setTimeout(() => {
        late.readyState = 'done';
        late[`on${outcome}`]?.(new Event(outcome));
      }),
    );
    return late;
  });
  const reading = store.get('list');
  if (outcome === 'success') expect(await reading).toEqual(['rows']);
  else await expect(reading).rejects.toThrow('Gone');
});
