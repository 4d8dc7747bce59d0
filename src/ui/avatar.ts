/**
 * Derives what stands in for a missing picture: initials from the first filled name or the email,
 * and a colour that stays the same for the same key.
 */
export interface AvatarUser {
  id?: string | null;
  full_name?: string | null;
  name?: string | null;
  email?: string | null;
  avatar_url?: string | null;
  user_metadata?: { name?: string | null; [field: string]: unknown } | null;
}

/** The order decides which colour a user has. */
const COLORS = [
  'bg-primary/20 text-primary',
  'bg-tertiary/20 text-tertiary',
  'bg-blue-500/20 text-blue-600',
  'bg-purple-500/20 text-purple-600',
  'bg-emerald-500/20 text-emerald-600',
  'bg-amber-500/20 text-amber-600',
  'bg-rose-500/20 text-rose-600',
] as const;

/**
 * Spreading splits by code points, so an emoji isn't cut in half.
 */
const firstCharacter = (text = '') => [...text][0] ?? '';

export function initialsOf(user?: AvatarUser | null) {
  const source = user?.full_name || user?.name || user?.user_metadata?.name || user?.email || '';
  const pieces = source.split(/[\s@]+/).filter(Boolean);
  if (pieces.length === 0) return '?';
  // `Ana María López` becomes `AL`, and a single word gives one letter.
  const last = pieces.length > 1 ? firstCharacter(pieces.at(-1)) : '';
  return (firstCharacter(pieces[0]) + last).toUpperCase();
}

export function avatarColor(user?: AvatarUser | null) {
  const key = user?.id || user?.email || initialsOf(user);
  let hash = 0;
  for (let at = 0; at < key.length; at++) {
    // `>>> 0` keeps the hash from going negative, so the index is valid: `Ab` gives 65 * 31 + 98 =
    // 2113, and 2113 % 7 = 6.
    hash = (Math.imul(hash, 31) + key.charCodeAt(at)) >>> 0;
  }
  return COLORS[hash % COLORS.length] ?? COLORS[0];
}
