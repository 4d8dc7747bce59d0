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
 * function is called or the page is closed. Without locks they may send it too, which is recognised.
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
 * Browsers keep their locks from pages without a secure context. An empty database does there: a new
 * version of it has to wait until everybody else has closed it, if only by leaving the page.
 */
async function takeTurn(name: string): Promise<IDBDatabase> {
  for (;;) {
    const present = await open(name);
    present?.close();
    const turn = await open(name, (present?.version ?? 0) + 1);
    if (turn) return turn;
  }
}

/** Nothing when somebody else was faster with the asked version. */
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
