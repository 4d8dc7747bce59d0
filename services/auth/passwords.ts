/*
 * Derives a salted scrypt key from a password and stores it as mark$salt$key; a test derives the
 * key again with the stored salt.
 */
import { randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto';

const cost: ScryptOptions = { N: 2 ** 14, r: 8, p: 5 };
/**
 * Names the cost in each stored hash: change both together, and isPassword then refuses hashes
 * with the old mark.
 */
const mark = 'scrypt-14-8-5';

function stretch(password: string, salt: Buffer): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    // Normalizing gives "é" the same key whether typed as one character or as e plus accent.
    scrypt(password.normalize(), salt, 32, cost, (error, key) =>
      error ? reject(error) : resolve(key),
    );
  });
}

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  const key = await stretch(password, salt);
  return [mark, salt.toString('base64url'), key.toString('base64url')].join('$');
}

/** Takes as long for an unknown account (no hash) as for a known one. */
export async function isPassword(password: string, hash?: string | null): Promise<boolean> {
  const [kind, salt, key] = (hash ?? '').split('$');
  const stretched = await stretch(password, Buffer.from(salt ?? '', 'base64url'));
  if (kind !== mark || !key) return false;
  return timingSafeEqual(stretched, Buffer.from(key, 'base64url'));
}
