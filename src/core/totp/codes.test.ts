// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest';
import { loadTexts } from '../texts';
import { generateTotpSecret, totpProvisioningUri, verifyTotpCode } from './codes';

// The standard's own secret, "12345678901234567890".
const SECRET = 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ';

afterEach(() => vi.useRealTimers());

// With steps of 30 seconds, second 59 lies in step 1. Second 89 is in step 2 and second 29 in step
// 0, so both still accept the code of step 1. Second 119 is in step 3, which accepts 2 to 4 and
// refuses it.
test.each([
  { second: 59, code: '287082', valid: true },
  { second: 1111111109, code: '081804', valid: true },
  { second: 20000000000, code: '353130', valid: true },
  { second: 59, code: ' 287 082 ', valid: true },
  { second: 59 + 30, code: '287082', valid: true },
  { second: 59 - 30, code: '287082', valid: true },
  { second: 59 + 60, code: '287082', valid: false },
  { second: 59, code: '28708', valid: false },
  { second: 59, code: '28708x', valid: false },
])('"$code" at second $second: $valid', async ({ second, code, valid }) => {
  // Fakes the clock alone: timers stay real for whatever the awaited calls need.
  vi.useFakeTimers({ now: second * 1000, toFake: ['Date'] });
  expect(await verifyTotpCode(SECRET, code)).toBe(valid);
  // Lower case, a space after every four characters and `==` at the end must decode to the same
  // key.
  const asPrinted = `${SECRET.toLowerCase().replace(/(.{4})/g, '$1 ')}==`;
  expect(await verifyTotpCode(asPrinted, code)).toBe(valid);
});

test('a new secret and what the authenticator application reads', async () => {
  const secret = generateTotpSecret();
  expect(secret).toMatch(/^[A-Z2-7]{32}$/);
  expect(generateTotpSecret()).not.toBe(secret);

  const rest = '?secret=ABC&issuer=Corvelle&period=30&digits=6';
  expect(totpProvisioningUri('ABC', 'ana@x.es')).toBe(`otpauth://totp/Corvelle:ana%40x.es${rest}`);
  // Without a name the address takes a translated one, so the texts must have loaded before the
  // call.
  localStorage.setItem('app_language', 'en');
  await loadTexts('en', 'user');
  expect(totpProvisioningUri('ABC')).toBe(`otpauth://totp/Corvelle:My%20Account${rest}`);
});
