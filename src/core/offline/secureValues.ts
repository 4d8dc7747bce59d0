/*
 * Keeps text values on the device, enciphered for the user. A failed write only logs a warning and
 * a failed read gives null, so callers of either needn't catch.
 */
import { decryptForUser, encryptForUser, isEnciphered } from './cipher';
import { deviceValueStore } from './deviceValues';

/** Keeps a value that only the signed-in user can read again on this device. */
export async function secureSet(key: string, value: unknown): Promise<void> {
  try {
    await deviceValueStore.setItem(key, await encryptForUser(String(value)));
  } catch (error) {
    console.warn(`"${key}" could not be kept on the device:`, error);
  }
}

export async function secureGet(key: string): Promise<string | null> {
  try {
    const value = await deviceValueStore.getItem(key);
    // A value that isn't enciphered comes back as it is.
    return isEnciphered(value) ? await decryptForUser(value) : value || null;
  } catch {
    return null;
  }
}

export const secureRemove = (key: string) => deviceValueStore.removeItem(key);
