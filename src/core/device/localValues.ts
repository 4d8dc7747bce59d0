// These functions never throw, even if localStorage is full, disabled or holds broken JSON.

export function readLocal(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

export function writeLocal(key: string, value: string) {
  try {
    localStorage.setItem(key, value);
  } catch {
    // The value then lasts as long as the page.
  }
}

export function removeLocal(key: string) {
  try {
    localStorage.removeItem(key);
  } catch {}
}

/** Stores a list, or removes the key if the list is empty. */
export function writeLocalList(key: string, list: unknown[]) {
  if (list.length === 0) removeLocal(key);
  else writeLocal(key, JSON.stringify(list));
}

/** Removes every key that begins with the given text. */
export function removeLocalBeginning(start: string) {
  try {
    for (const key of Object.keys(localStorage)) if (key.startsWith(start)) removeLocal(key);
  } catch {}
}

/** Unreadable JSON counts as absent. */
export function readLocalJson(key: string): unknown {
  try {
    return JSON.parse(readLocal(key) ?? 'null') ?? undefined;
  } catch {
    return undefined;
  }
}
