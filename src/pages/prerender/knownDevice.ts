// Runs before the first paint of the sign-in page's document, and stands in its head.

import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { readLocal } from '@/core/platform/localValues';

/** Where somebody has signed in before, the page offers accounts or a remembered name instead of the plain form. */
const isKnown = readLocal('preferences_owner') !== null || getCurrentUserId() !== NOBODY;

if (isKnown || location.search) document.documentElement.classList.add('app-only');
