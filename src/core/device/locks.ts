/** Runs the work while no other page or worker of this device does work of the same name. */
export async function exclusively<Result>(
  name: string,
  work: () => Promise<Result>,
): Promise<Result> {
  const locks = globalThis.navigator?.locks;
  if (locks) return locks.request(name, work) as Promise<Result>;
  const turn = await takeTurn(`lock_${name}`);
  try {
    return await work();
  } finally {
    turn.close();
  }
}

/**
 * Tells other pages and the worker that this page is sending a queued write itself, until the returned
 * function is called or the page is closed. In a browser without locks they may send the write as well, and
 * the replay then recognises that it is stored.
 */
export function holdWrite(operationId: string): Promise<() => void> {
  const locks = globalThis.navigator?.locks;
  return new Promise((resolve, reject) => {
    if (!locks) return resolve(() => {});
    const hold = () => new Promise<void>((release) => resolve(release));
    locks.request(`offline_write_${operationId}`, hold).catch(reject);
  });
}

/**
 * Replaces the browser's locks, which only pages in a secure context have. An open connection to an empty
 * IndexedDB database is the lock: whoever wants it next asks for a new version, and the browser opens that
 * only after the present connection is closed, which also happens when its page is left.
 */
async function takeTurn(name: string): Promise<IDBDatabase> {
  for (;;) {
    const present = await open(name);
    present?.close();
    const turn = await open(name, (present?.version ?? 0) + 1);
    if (turn) return turn;
  }
}

/** Undefined when another page was faster to ask for this version. */
function open(name: string, version?: number): Promise<IDBDatabase | undefined> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open(name, version);
    let isNew = version === undefined;
    opening.onupgradeneeded = () => {
      isNew = true;
    };
    opening.onsuccess = () => {
      if (!isNew) opening.result.close();
      resolve(isNew ? opening.result : undefined);
    };
    opening.onerror = () =>
      opening.error?.name === 'VersionError' ? resolve(undefined) : reject(opening.error);
  });
}
