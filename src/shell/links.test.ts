// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest';
import type { PushActionDetail } from '@/core/notices';
import { followNotification } from './followNotification';
import { appLinkPath, deepLinkPath, mailedPath } from './incomingLinks';

/**
 * Vitest moves `vi.mock` above the imports, so the mocks that its factory returns must come from
 * `vi.hoisted` to exist by then.
 */
const accounts = vi.hoisted(() => ({
  getSavedAccounts: vi.fn(),
  saveCurrentAccount: vi.fn(),
  switchToSavedAccount: vi.fn(),
  restartAt: vi.fn(),
}));
vi.mock('@/core/auth/accounts', () => accounts);

// The type or the error code picks the page, while query and hash are carried over unchanged. The
// last three expect undefined: a sign-up link that opens the dashboard, an error code of 403, and
// a recovery link that is already at its page.
test.each([
  ['/login#access_token=a&type=recovery', '/reset-password#access_token=a&type=recovery'],
  ['/?token_hash=a&type=recovery', '/reset-password?token_hash=a&type=recovery'],
  ['/?error=x#error_code=otp_expired', '/reset-password?error=x#error_code=otp_expired'],
  ['/#access_token=a&type=signup', '/email-confirmed#access_token=a&type=signup'],
  ['/dashboard#access_token=a&type=signup', undefined],
  ['/login?error_code=403', undefined],
  ['/reset-password#type=recovery', undefined],
])('%s is a mail’s link for %s', (address, path) => {
  const url = new URL(address, 'https://corvelle.test');
  expect(mailedPath(url as unknown as Location)).toBe(path);
});

test.each([
  ['corvelle://settings/info', '/settings/info'],
  ['corvelle://dashboard/', '/dashboard'],
  ['corvelle://support/tickets?id=7#end', '/support/tickets?id=7#end'],
  ['corvelle://', '/'],
  ['https://corvelle.test/x', undefined],
])('the desktop opens %s at %s', (address, path) => {
  expect(deepLinkPath(address)).toBe(path);
});

test('the phone opens links of the own hosts only', () => {
  const hosts = ['corvelle.test'];
  expect(appLinkPath('https://corvelle.test/recipes?id=1', hosts)).toBe('/recipes?id=1');
  // This host merely begins with the own one, so comparing by prefix would wrongly accept it.
  expect(appLinkPath('https://corvelle.test.example.org/recipes', hosts)).toBeUndefined();
});

const ana = { userId: 'ana', email: 'ana@example.org', accessToken: 'a', refreshToken: 'r' };
const leo = { ...ana, userId: 'leo', email: 'leo@example.org' };

beforeEach(() => {
  localStorage.clear();
  // Ana is the signed-in user for every notification below.
  localStorage.setItem(
    'supabase.auth.token',
    JSON.stringify({ user: { id: 'ana', email: 'ana@example.org' } }),
  );
  vi.clearAllMocks();
  // Eva is saved but has no access token, which makes hers the account that is signed out.
  accounts.getSavedAccounts.mockResolvedValue([
    ana,
    leo,
    { ...leo, userId: 'eva', email: 'eva@example.org', accessToken: null },
  ]);
  accounts.switchToSavedAccount.mockResolvedValue({ ok: true });
});

test.each<[string, PushActionDetail | string | undefined, string]>([
  ['a bare address', '/calendar', '/calendar'],
  ['nothing at all', undefined, '/'],
  ['the signed-in user', { url: '/finance', accountEmail: 'ANA@example.org' }, '/finance'],
  [
    'an account signed out',
    { url: '/x', accountEmail: 'eva@example.org' },
    '/login?email=eva%40example.org',
  ],
  ['an unknown account', { url: '/x', targetUserId: 'max' }, '/login?email='],
])('a notification for %s stays with the present session', async (_case, detail, path) => {
  const navigate = vi.fn();
  await followNotification(detail, navigate);
  expect(navigate.mock.calls).toEqual([[path]]);
  expect(accounts.switchToSavedAccount).not.toHaveBeenCalled();
});

test('one for another saved account switches to it, and keeps the way back', async () => {
  const navigate = vi.fn();
  await followNotification({ url: '/finance', targetUserId: 'leo' }, navigate);
  // The present account has to be saved before the switch replaces its session, or there would be
  // no way back to it.
  expect(accounts.saveCurrentAccount).toHaveBeenCalledBefore(accounts.switchToSavedAccount);
  expect(accounts.switchToSavedAccount).toHaveBeenCalledWith(leo);
  expect(accounts.restartAt).toHaveBeenCalledWith('/finance');

  // With this flag set, the same notification leads to the sign-in page instead of switching. Its
  // email is empty because the notification carries only an id.
  localStorage.setItem('biometric_enabled', 'true');
  // Forgets the first switch, which would otherwise fail the check that none happens now.
  accounts.switchToSavedAccount.mockClear();
  await followNotification({ url: '/finance', targetUserId: 'leo' }, navigate);
  expect(accounts.switchToSavedAccount).not.toHaveBeenCalled();
  // One call in total also shows that the first notification went through `restartAt` and not
  // through `navigate`.
  expect(navigate.mock.calls).toEqual([['/login?email=']]);
});
