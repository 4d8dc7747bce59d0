// @vitest-environment jsdom
import { expect, test } from 'vitest';
import { queryClient } from '@/core/data';
import { signInAs } from '@/core/testing/tables';
import { knownAddress } from './profile';

const email = 'old@example.com';

test('the address is the newest on the device', () => {
  const now = Date.now();
  // A token's iat counts seconds while Date.now() counts milliseconds, hence the division.
  signInAs('ana', { email, iat: now / 1000 });
  expect(knownAddress()).toBe(email);
  const profile = { email: 'other@example.com' };
  // The profile was stored a second before the session was issued, so the session's address still
  // wins; a second after it, the profile's does.
  queryClient.setQueryData(['user_profile', 'bar'], profile, { updatedAt: now - 1000 });
  expect(knownAddress()).toBe(email);
  queryClient.setQueryData(['user_profile', 'bar'], profile, { updatedAt: now + 1000 });
  expect(knownAddress()).toBe(profile.email);
});
