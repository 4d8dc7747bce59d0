import { getCurrentUserId, SESSION_KEY } from '@/core/auth/session';
import { defineQuery, must, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import { readLocal, readLocalJson, writeLocal } from '@/core/device/localValues';

export interface Profile {
  /** It decides the avatar's colour. */
  id?: string;
  full_name: string | null;
  email: string | null;
  avatar_url: string | null;
}

/** What the session on the device knows of its user. */
function sessionProfile(): Profile {
  const session = readLocalJson(SESSION_KEY) as
    | { user?: { email?: string; user_metadata?: Record<string, string | undefined> } }
    | undefined;
  const { name, full_name, avatar_url } = session?.user?.user_metadata ?? {};
  return {
    full_name: name || full_name || null,
    email: session?.user?.email ?? null,
    avatar_url: avatar_url || null,
  };
}

const pictureKey = (userId: string) => `${userId}_avatar_changed_at`;

/** A new picture keeps the old one's address, which the browser caches for an hour. */
export const notePictureChange = (userId: string) =>
  writeLocal(pictureKey(userId), String(Date.now()));

const profileQuery = defineQuery('user_profile', async (userId, _variant: 'bar') => {
  const row = await must(
    db.from('app_users').select('full_name, email, avatar_url').eq('id', userId).maybeSingle(),
  );
  const changedAt = readLocal(pictureKey(userId));
  if (!row?.avatar_url || !changedAt || row.avatar_url.includes('?')) return row;
  return { ...row, avatar_url: `${row.avatar_url}?v=${changedAt}` };
});

/** The signed-in user's name and picture, at once and without a connection too. */
export function useProfile(): Profile {
  const { data } = useUserQuery(profileQuery('bar'));
  return { ...(data ?? sessionProfile()), id: getCurrentUserId() };
}
