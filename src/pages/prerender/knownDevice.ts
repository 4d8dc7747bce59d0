// An inline script in the head of the sign-in page's document, so that it runs before the first paint.

import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { readLocal } from '@/core/device/localValues';

/**
 * Whether somebody has signed in on this device before. The page then offers accounts or a remembered address.
 * Only the application can show these, so the class `app-only` hides the prerendered form.
 */
const isKnown = readLocal('preferences_owner') !== null || getCurrentUserId() !== NOBODY;

if (isKnown || location.search) document.documentElement.classList.add('app-only');
