import { ObjectStore } from './indexedDb';

/** Begins every encrypted text. */
const MARKER = 'enc1.';
const DEVICE_SCOPE = 'device';
const IV_BYTES = 12;
const KEY_BYTES = 32;

const keys = new ObjectStore('corvelle_keys', 'keys');
const KEY_NAME = 'device_key';

/** Browsers offer the cipher to secure pages only, so not to a plain address in the local network. */
export const isCryptoAvailable = () => globalThis.crypto?.subtle !== undefined;

export const isEncrypted = (value: unknown): value is string =>
  typeof value === 'string' && value.startsWith(MARKER);

/** Only `decryptValue` with the same scope, such as the user's id, gives the text back. */
export async function encryptValue(text: string, scope: string): Promise<string> {
  const iv = crypto.getRandomValues(new Uint8Array(IV_BYTES));
  const key = await importDeviceKey();
  const bytes = await crypto.subtle.encrypt(parameters(iv, scope), key, encode(text));
  return `${MARKER}${toBase64(iv)}:${toBase64(new Uint8Array(bytes))}`;
}

/** Null unless this device has encrypted the value with the same scope. */
export async function decryptValue(value: unknown, scope: string): Promise<string | null> {
  if (!isEncrypted(value)) return null;
  const [iv, bytes] = value.slice(MARKER.length).split(':');
  if (!iv || !bytes) return null;
  const key = await importDeviceKey();
  try {
    const text = await crypto.subtle.decrypt(
      parameters(fromBase64(iv), scope),
      key,
      fromBase64(bytes),
    );
    return new TextDecoder().decode(text);
  } catch {
    return null;
  }
}

export const encryptForDevice = (text: string) => encryptValue(text, DEVICE_SCOPE);

/** A text without the marker is given back as it is. */
export async function decryptForDevice(value: string | undefined): Promise<string | null> {
  if (!isCryptoAvailable() || !isEncrypted(value)) return value ?? null;
  return decryptValue(value, DEVICE_SCOPE);
}

async function importDeviceKey(): Promise<CryptoKey> {
  const bytes =
    (await keys.get<Uint8Array<ArrayBuffer>>(KEY_NAME)) ??
    (await keys.getOrSet(KEY_NAME, crypto.getRandomValues(new Uint8Array(KEY_BYTES))));
  return crypto.subtle.importKey('raw', bytes, 'AES-GCM', false, ['encrypt', 'decrypt']);
}

const parameters = (iv: Uint8Array<ArrayBuffer>, scope: string): AesGcmParams => ({
  name: 'AES-GCM',
  iv,
  additionalData: encode(scope),
});

const encode = (text: string) => new TextEncoder().encode(text);

function toBase64(bytes: Uint8Array): string {
  let binary = '';
  // A call takes a limited number of arguments; spreading them would take ten times as long.
  for (let start = 0; start < bytes.length; start += 1024) {
    binary += Reflect.apply(String.fromCharCode, null, bytes.subarray(start, start + 1024));
  }
  return btoa(binary);
}

function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  const binary = atob(text);
  const bytes = new Uint8Array(binary.length);
  for (let i = 0; i < binary.length; i++) bytes[i] = binary.charCodeAt(i);
  return bytes;
}
