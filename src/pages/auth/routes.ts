/*
 * Maps the addresses of the sign-in, recovery and onboarding pages to their code, which is
 * imported only when `load` is called. Each entry also names the texts its page needs and, except
 * for onboarding, how it treats visitors.
 */
import type { PageRoute } from '@/shell/pageRoute';

/**
 * `satisfies` checks the entries against `PageRoute` while keeping their literal types.
 */
export default [
  {
    path: '/login',
    load: () => import('./Login'),
    texts: ['auth', 'landing'],
    visitors: 'only',
  },
  {
    path: '/signup',
    load: () => import('./SignUp'),
    texts: ['auth', 'landing'],
    visitors: 'only',
  },
  {
    path: '/verify-email',
    load: () => import('./VerifyEmail'),
    texts: ['auth'],
    visitors: 'only',
  },
  {
    path: '/email-confirmed',
    load: () => import('./EmailConfirmed'),
    texts: ['auth'],
    visitors: 'welcome',
  },
  {
    path: '/forgot-password',
    load: () => import('./ForgotPassword'),
    texts: ['auth'],
    visitors: 'welcome',
  },
  {
    path: '/reset-password',
    load: () => import('./ResetPassword'),
    texts: ['auth'],
    visitors: 'welcome',
  },
  {
    path: '/onboarding',
    load: () => import('./onboarding/Onboarding'),
    texts: ['onboarding'],
  },
] satisfies PageRoute[];
