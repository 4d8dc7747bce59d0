// @vitest-environment jsdom
import 'fake-indexeddb/auto';
import { AuthApiError, AuthRetryableFetchError, type Session } from '@supabase/supabase-js';
import { beforeEach, expect, test, vi } from 'vitest';
import { db } from '../data/database';
import { deviceValueStore } from '../device/deviceValues';
import { serveTables } from '../testing/tables';
import {
  getSavedAccounts,
  markSavedAccountSignedOut,
  noteRememberedUser,
  renewRememberedEmail,
  type SavedAccount,
  saveCurrentAccount,
  switchToSavedAccount,
} from './accounts';

/**
 * Tokens are made from the id, so that a test can tell whose they are. The cast allows for leaving
 * out the fields of a session that saving doesn't read.
 */
const sessionOf = (id: string, metadata = {}) =>
  ({
    access_token: `access ${id}`,
    refresh_token: `refresh ${id}`,
    expires_at: 5,
    user: { id, email: `${id}@example.com`, user_metadata: metadata },
  }) as Session;

const save = (id: string, metadata?: object) =>
  saveCurrentAccount({ session: sessionOf(id, metadata) });
/**
 * The cast hides that an account may be missing; the assertion then meets undefined and fails.
 */
const saved = async (id: string) =>
  (await getSavedAccounts()).find(({ userId }) => userId === id) as SavedAccount;

beforeEach(async () => {
  // The saved list outlives a test, so each one starts without it.
  await deviceValueStore.removeItem('saved_accounts');
  serveTables({});
});

test('the last ten accounts are kept, the newest first, and never in plain', async () => {
  // Eleven saves for ten places: u1 drops out at the end.
  for (let number = 1; number <= 11; number++) await save(`u${number}`);
  // Signing out changes u5 where it stands; the save after it takes u5 out and puts it in front,
  // so nobody else drops out.
  await markSavedAccountSignedOut('u5');
  expect(await saved('u5')).toMatchObject({ signedOut: true, refreshToken: null });
  await save('u5');
  const ids = (await getSavedAccounts()).map(({ userId }) => userId);
  expect(ids).toEqual(['u5', 'u11', 'u10', 'u9', 'u8', 'u7', 'u6', 'u4', 'u3', 'u2']);
  expect(await saved('u5')).toMatchObject({ signedOut: false, refreshToken: 'refresh u5' });
  // Reads the stored text itself. Plain JSON would fail here by its field name `refreshToken`
  // alone.
  expect(await deviceValueStore.getItem('saved_accounts')).not.toContain('refresh');
});

test('the address that the sign-in form begins with changes with its account', () => {
  const remembered = () => localStorage.getItem('rememberedEmail');
  localStorage.setItem('rememberedEmail', 'ana@example.com');
  noteRememberedUser('ana');
  renewRememberedEmail('eva', 'eva@example.com');
  expect(remembered()).toBe('ana@example.com');
  renewRememberedEmail('ana', 'new@example.com');
  expect(remembered()).toBe('new@example.com');
  // An @ at the very start doesn't make an address: the search for it begins at index 1, so a name
  // like this one stays.
  localStorage.setItem('rememberedEmail', '@ana');
  renewRememberedEmail('ana', 'newer@example.com');
  expect(remembered()).toBe('@ana');
});

test('an older list in plain is read, and written encrypted with the next change', async () => {
  // Other entries are carried over as they are and compared by `userId` alone, so this one field
  // is enough.
  await deviceValueStore.setItem('saved_accounts', '[{"userId":"old"}]');
  await save('ana');
  expect((await getSavedAccounts()).map(({ userId }) => userId)).toEqual(['ana', 'old']);
});

test('an account is named by its profile, its own words or its address, without waiting long', async () => {
  serveTables({ app_users: () => [{ full_name: 'Ana Ruiz', avatar_url: '', email: null }] });
  await save('ana', { name: 'Ana' });
  // A read that never ends: after 600 ms eva is saved without it, named by what stands before the
  // @. luis brings both a name and a picture, so for him the read isn't even started.
  serveTables({ app_users: () => new Promise(() => {}) });
  await save('eva');
  await save('luis', { name: 'Luis', avatar_url: '/luis.png' });
  expect(await saved('ana')).toMatchObject({ fullName: 'Ana Ruiz', email: 'ana@example.com' });
  expect(await saved('eva')).toMatchObject({ fullName: 'eva', avatarUrl: null });
  expect(await saved('luis')).toMatchObject({ fullName: 'Luis', avatarUrl: '/luis.png' });
});

test.each([
  [new AuthApiError('Invalid Refresh Token', 400, 'refresh_token_not_found'), true],
  [new AuthApiError('Too many requests', 429, 'over_request_rate_limit'), false],
  [new AuthRetryableFetchError('Failed to fetch', 0), false],
])('a switch that ends with "%s" signs the account out: %s', async (error, signedOut) => {
  await save('ana');
  // Only the refused refresh token clears the stored tokens; after a rate limit or a lost
  // connection they stay for the next try.
  vi.spyOn(db.auth, 'setSession').mockResolvedValue({ data: { user: null, session: null }, error });
  expect(await switchToSavedAccount(await saved('ana'))).toEqual({ ok: false, error });
  expect(await saved('ana')).toMatchObject({ signedOut });
});

test('without tokens nobody is asked', async () => {
  await save('ana');
  const ask = vi.spyOn(db.auth, 'setSession');
  // Only the copy passed in lacks its token. The stored entry still has both, and must be marked
  // by its id all the same.
  const result = await switchToSavedAccount({ ...(await saved('ana')), refreshToken: null });
  expect(result).toEqual({ ok: false, error: 'No tokens for account' });
  expect(await saved('ana')).toMatchObject({ signedOut: true });
  expect(ask).not.toHaveBeenCalled();
});
