/*
 * Reads and writes the user's account, which is spread over the auth user and a row of app_users.
 * The query fetches both and merges them into one Account, while saving and uploading write back,
 * log the action and share the list of queries to refresh. The two mail requests pass along the
 * page their link should lead to.
 */
import { defineQuery, must, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import { extensionOf } from '@/core/platform/files';
import { compressImage } from '@/core/platform/images';
import { notePictureChange } from '@/ui/chrome/profile';
import { mailLinkTo } from '../../auth/mailLinks';

const GENDERS = ['male', 'female', 'prefer_not_to_say'] as const;

/** What the bucket accepts: formats that can't carry a script. */
export const AVATAR_TYPES = ['jpeg', 'png', 'webp', 'gif', 'avif', 'heic', 'heif'].map(
  (format) => `image/${format}`,
);
export const MAX_AVATAR_BYTES = 2 * 1024 * 1024;

const accountQuery = defineQuery('own_account', async (userId) => {
  const [{ user }, row] = await Promise.all([
    must(db.auth.getUser()),
    must(
      db
        .from('app_users')
        .select('full_name, username, username_last_changed_at')
        .eq('id', userId)
        .single(),
    ),
  ]);
  // The row's name and user name win over the metadata, and an empty string falls through as well
  // as null. Gender comes from the metadata alone; an unknown value becomes 'prefer_not_to_say'.
  const metadata: Partial<Record<string, string>> = user.user_metadata;
  return {
    email: user.email ?? '',
    name: row.full_name || metadata.name || metadata.full_name || '',
    username: row.username || metadata.username || '',
    usernameChangedAt: row.username_last_changed_at,
    gender: GENDERS.find((gender) => gender === metadata.gender) ?? 'prefer_not_to_say',
  };
});

export type Account = NonNullable<ReturnType<typeof useAccount>['data']>;

export const useAccount = () => useUserQuery(accountQuery(), { staleTime: 0 });

const PROFILE = { refreshes: [accountQuery, 'user_profile'] };

/**
 * Asking for the single updated row turns an update that matches nothing into an error; without
 * it, that would pass as a success.
 */
const updateRow = (userId: string, columns: { full_name: string } | { avatar_url: string }) =>
  must(db.from('app_users').update(columns).eq('id', userId).select('id').single());

/** The change is stored by now, so a failure here is none of the user's. */
const audit = (action: 'avatar_updated' | 'user_profile_updated') =>
  db.rpc('log_audit_action', { p_action: action });

/** Takes the changed fields only. */
export const useSaveProfile = () =>
  useUserMutation(async (userId, changes: Partial<Pick<Account, 'name' | 'gender'>>) => {
    // The name goes to the row and the metadata, gender to the metadata only. Comparing with
    // undefined lets an emptied name be stored.
    if (changes.name !== undefined) await updateRow(userId, { full_name: changes.name });
    await must(db.auth.updateUser({ data: changes }));
    await audit('user_profile_updated');
  }, PROFILE);

export const useUploadAvatar = () =>
  useUserMutation(async (userId, chosen: File) => {
    const file = await compressImage(chosen, { maxWidth: 800, maxHeight: 800, quality: 0.8 });
    // The path repeats for the same user and extension, so the upload needs upsert to replace the
    // earlier picture.
    const path = `${userId}/avatar.${extensionOf(file, 'webp')}`;
    const bucket = db.storage.from('avatars');
    await must(bucket.upload(path, file, { upsert: true, cacheControl: '3600' }));
    // Written after the upload, so a failed upload leaves the row pointing at the earlier picture.
    await updateRow(userId, { avatar_url: bucket.getPublicUrl(path).data.publicUrl });
    notePictureChange(userId);
    await audit('avatar_updated');
  }, PROFILE);

export const sendPasswordMail = (email: string) =>
  must(db.auth.resetPasswordForEmail(email, { redirectTo: mailLinkTo('/reset-password') }));

export const requestEmailChange = (email: string) =>
  must(db.auth.updateUser({ email }, { emailRedirectTo: mailLinkTo('/email-confirmed') }));
