/*
 * Makes TOTP secrets, the address that hands them to an authenticator application, and the check
 * of the codes it shows. A secret is random bytes written as base32 digits, and checking turns the
 * digits back into bytes through the same regrouping. Those bytes become an HMAC key that signs
 * the number of a 30-second step, and six digits are cut from the signature. Nothing is kept
 * between calls, so the result of a check depends on the secret, the code and the device's clock.
 */
import { translate } from '../texts';

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';
const SECRET_BYTES = 20;
const STEP_MS = 30_000;
const DIGITS = 6;

/** Regroups bits, such as bytes (8) into base32 digits (5). Bits that don't fill a last group are dropped. */
function regroup(numbers: Iterable<number>, from: number, to: number): number[] {
  const groups: number[] = [];
  let held = 0;
  let bits = 0;
  for (const number of numbers) {
    // At most 12 bits matter here: 4 left over plus a byte, or 7 left over plus a digit. The mask
    // drops those already pushed.
    held = ((held << from) | number) & 0xffff;
    bits += from;
    while (bits >= to) {
      bits -= to;
      // For a first byte of 255 going into groups of 5, `bits` is now 3: 255 >> 3 gives 31, and
      // the low 3 bits wait for the next byte.
      groups.push((held >> bits) & ((1 << to) - 1));
    }
  }
  return groups;
}

export function generateTotpSecret(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(SECRET_BYTES));
  // 160 bits make exactly 32 digits, so nothing is dropped and no padding is needed.
  return regroup(bytes, 8, 5)
    .map((digit) => ALPHABET[digit])
    .join('');
}

function decodeSecret(secret: string): Uint8Array<ArrayBuffer> {
  // What isn't in the alphabet goes first, or `indexOf` would give -1 for it.
  const digits = secret.toUpperCase().replace(/[^A-Z2-7]/g, '');
  return new Uint8Array(
    regroup(
      Array.from(digits, (digit) => ALPHABET.indexOf(digit)),
      5,
      8,
    ),
  );
}

/** What an authenticator application reads from the QR code. */
export function totpProvisioningUri(secret: string, accountName?: string): string {
  const account = accountName || translate('user.defaultAccountName');
  // The period and the digits repeat `STEP_MS` and `DIGITS`, and must change with them. The secret
  // isn't escaped, so it has to be plain base32.
  return `otpauth://totp/Corvelle:${encodeURIComponent(account)}?secret=${secret}&issuer=Corvelle&period=30&digits=6`;
}

async function codeOfStep(key: CryptoKey, step: number): Promise<string> {
  const counter = new DataView(new ArrayBuffer(8));
  counter.setBigUint64(0, BigInt(step));
  const digest = new DataView(await crypto.subtle.sign('HMAC', key, counter));
  // The last byte's low four bits choose where to read, 0 to 15. Four bytes from 15 still end
  // inside the 20 of a SHA-1 digest.
  const start = digest.getUint8(digest.byteLength - 1) & 15;
  const number = digest.getUint32(start) & 0x7fffffff;
  // Keeps leading zeros: 81804 becomes "081804".
  return String(number % 10 ** DIGITS).padStart(DIGITS, '0');
}

/** Whether an authenticator with this secret shows the code now, one step of 30 seconds either side. */
export async function verifyTotpCode(secret: string, code: string): Promise<boolean> {
  const typed = code.replace(/\s/g, '');
  if (!/^\d{6}$/.test(typed)) return false;
  const hmac = { name: 'HMAC', hash: 'SHA-1' };
  const key = await crypto.subtle.importKey('raw', decodeSecret(secret), hmac, false, ['sign']);
  const present = Math.floor(Date.now() / STEP_MS);
  for (const step of [present - 1, present, present + 1]) {
    if ((await codeOfStep(key, step)) === typed) return true;
  }
  return false;
}
