/*
 * Checks the two decisions of the shell as plain functions, without rendering: which gate stands
 * before the pages, and where a person is sent who may not open one. Both tables state just what
 * matters to a case and take the rest from shared objects.
 */
import { expect, test } from 'vitest';
import { chooseGate, type GateFacts } from './gates';
import { redirectFor } from './guards';

/**
 * Nothing is shut here, so a case names only the facts that it changes.
 */
const open: GateFacts = {
  staysOpen: false,
  failed: false,
  loading: false,
  online: true,
  suspended: false,
  updateRequired: false,
  termsRequired: false,
};

// Each case also shuts the gates after its own, to show that the first shut gate wins.
test.each([
  ['open', {}],
  ['terms', { termsRequired: true }],
  ['update', { termsRequired: true, updateRequired: true }],
  ['suspended', { termsRequired: true, updateRequired: true, suspended: true }],
  ['loading', { termsRequired: true, suspended: true, loading: true }],
  ['offline', { suspended: true, loading: true, online: false }],
  ['failed', { loading: true, online: false, failed: true }],
  ['open', { staysOpen: true, loading: true, online: false, failed: true }],
  ['suspended', { staysOpen: true, loading: true, suspended: true }],
])('%s', (gate, facts) => {
  expect(chooseGate({ ...open, ...facts })).toBe(gate);
});

/**
 * A visitor who needs onboarding doesn't appear, as `redirectFor` looks at `isSignedIn` first.
 */
const visitor = { isSignedIn: false, needsOnboarding: false };
const newcomer = { isSignedIn: true, needsOnboarding: true };
const user = { isSignedIn: true, needsOnboarding: false };

// `/login` stands here twice for `user`: the `email` in the address alone decides whether they may
// stay.
test.each([
  { who: visitor, to: '/finance', visitors: undefined, sentTo: '/login' },
  { who: visitor, to: '/login', visitors: 'only', sentTo: undefined },
  { who: visitor, to: '/terms', visitors: 'welcome', sentTo: undefined },
  { who: user, to: '/finance', visitors: undefined, sentTo: undefined },
  { who: user, to: '/login', visitors: 'only', sentTo: '/dashboard' },
  { who: user, to: '/login?email=a@b.c', visitors: 'only', sentTo: undefined },
  { who: newcomer, to: '/dashboard', visitors: undefined, sentTo: '/onboarding' },
  { who: newcomer, to: '/onboarding', visitors: undefined, sentTo: undefined },
  { who: newcomer, to: '/reset-password', visitors: 'welcome', sentTo: undefined },
] as const)('$who at $to belongs at $sentTo', ({ who, to, visitors, sentTo }) => {
  // `URL` needs a base for a bare path. It only splits the address; `localhost` plays no part in
  // the result.
  const { pathname, search } = new URL(to, 'http://localhost');
  expect(redirectFor({ pathname, search }, { ...who, visitors })).toBe(sentTo);
});
