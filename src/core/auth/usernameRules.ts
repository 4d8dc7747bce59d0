/*
 * Decides without a server which usernames are acceptable and how long a user waits between two
 * changes. Typed text is first reduced to the stored form, and the length and the reserved words
 * are then judged on that form. A caller therefore has to save the reduced name and not the typed
 * one. Only the wait depends on the clock.
 */
import type { TextKey } from '../texts';

const SHORTEST = 3;
const LONGEST = 30;
const DAY_MS = 24 * 60 * 60 * 1000;

const reserved = new Set([
  'admin',
  'administrator',
  'system',
  'support',
  'help',
  'corvelle',
  'official',
  'moderator',
  'mod',
  'root',
  'api',
  'null',
  'undefined',
  'dashboard',
  'settings',
  'login',
  'signup',
  'terms',
  'privacy',
  'recipes',
  'fitness',
  'finance',
  'academic',
  'calendar',
  'profile',
  'user',
  'users',
]);

/** A typed handle as the database keeps it. */
export const sanitizeUsername = (text: unknown): string =>
  typeof text === 'string' ? text.replace(/\W/g, '').slice(0, LONGEST) : '';

export type UsernameFault = Extract<TextKey, `user.username.${string}`>;

interface UsernameValidation {
  isValid: boolean;
  /** The key of the text that tells the reason. */
  error: UsernameFault | null;
}

export function validateUsername(text: unknown): UsernameValidation {
  const error = findFault(text);
  return { isValid: error === null, error };
}

function findFault(text: unknown): UsernameFault | null {
  if (typeof text !== 'string' || text === '') return 'user.username.empty';
  const name = sanitizeUsername(text);
  // Too long can't happen here, since the name is already cut to 30 characters. "!!!" ends here
  // with nothing left.
  if (name.length < SHORTEST) return 'user.username.short';
  // Compares the whole name, so "ADMIN" is refused and "admin1" passes.
  return reserved.has(name.toLowerCase()) ? 'user.username.reserved' : null;
}

interface UsernameCooldown {
  canChange: boolean;
  daysRemaining: number;
  nextAvailableDate: Date | null;
}

export function getUsernameChangeCooldown(
  lastChange: string | Date | null | undefined,
  days = 30,
): UsernameCooldown {
  // A missing or unreadable date gives NaN, which survives the addition.
  const next = new Date(lastChange ?? Number.NaN).getTime() + days * DAY_MS;
  const left = next - Date.now();
  // Not written as `left <= 0`, which is false for NaN: somebody who never changed the name would
  // then be held back.
  if (!(left > 0)) return { canChange: true, daysRemaining: 0, nextAvailableDate: null };
  return {
    canChange: false,
    daysRemaining: Math.ceil(left / DAY_MS),
    nextAvailableDate: new Date(next),
  };
}

/** For `ilike`, which ignores case: there a plain underscore would stand for any character. */
export const literally = (username: string) => username.replaceAll('_', '\\_');
