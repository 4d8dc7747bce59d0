/*
 * Checks that encrypted texts open only under their own scope and that damaged ones give null,
 * with an in-memory IndexedDB to hold the device key.
 */
import 'fake-indexeddb/auto';
import { expect, test } from 'vitest';
import { decryptForDevice, decryptValue, encryptForDevice, encryptValue } from './cipher';

test('a value opens in its own scope only, and never the same way twice', async () => {
  const text = 'Año nuevo 🎉';
  const [one, two] = await Promise.all([encryptValue(text, 'ana'), encryptValue(text, 'ana')]);
  expect(one).not.toBe(two);
  expect(await decryptValue(one, 'ana')).toBe(text);
  expect(await decryptValue(two, 'ana')).toBe(text);
  expect(await decryptValue(one, 'ben')).toBeNull();
  expect(await decryptForDevice(one)).toBeNull();
  expect(await decryptForDevice(await encryptForDevice(text))).toBe(text);
  expect(await decryptValue(await encryptValue('', 'ana'), 'ana')).toBe('');
});

test('whatever was damaged reads as nothing, a plain text as itself', async () => {
  const whole = await encryptValue('{"amount":12}', 'ana');
  const swap = (place: number) =>
    whole.slice(0, place) + (whole[place] === 'A' ? 'B' : 'A') + whole.slice(place + 1);
  // The marker takes 5 characters, the 12-byte IV 16 and the colon one, so place 6 lies in the IV
  // and place 30 in the ciphertext.
  for (const value of [swap(6), swap(30), whole.replace(/:/, ''), `${whole}!`, '[]', undefined]) {
    expect(await decryptValue(value, 'ana')).toBeNull();
  }
  expect(await decryptForDevice('[{"userId":"a"}]')).toBe('[{"userId":"a"}]');
});

test('a large queue fits', async () => {
  // Each `ñ` takes two bytes in UTF-8, so 1.4 million bytes pass through the chunked base64
  // conversion.
  const text = 'ñ'.repeat(700_000);
  expect(await decryptValue(await encryptValue(text, 'ana'), 'ana')).toBe(text);
});
