/*
 * Holds the profile form as a draft, the values last known to be stored, and the account last
 * received. Saving compares the draft with the stored values and sends what differs: first the
 * user name, then the name and gender together. When a new account arrives, untouched fields take
 * its values and touched ones keep the draft. The email is only displayed here; the card at the
 * bottom changes it.
 */
import { useState } from 'react';
import { sanitizeUsername, useUpdateUsername } from '@/core/auth/usernames';
import { RequestError } from '@/core/data';
import { showError, showToast } from '@/core/notices/toast';
import { isNetworkError } from '@/core/offline';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { SaveButton } from '@/ui/SaveButton';
import { Select } from '@/ui/Select';
import { SettingsCard } from '@/ui/SettingsCard';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { AccessCard } from './AccessCard';
import { type Account, useSaveProfile } from './account';
import { IdentityCard } from './IdentityCard';
import { UsernameField } from './UsernameField';

/** The database's limit. */
const MAX_NAME_LENGTH = 200;

export function EditProfileView({ account }: { account: Account }) {
  const { t } = useTranslation();
  const [saved, setSaved] = useState(account);
  const [draft, set] = useDraft(account);
  const updateUsername = useUpdateUsername();
  const saveProfile = useSaveProfile();

  // A failed save may have been stored all the same, so its fields are sent again even if typed back.
  const [unconfirmed] = useState(() => new Set<keyof Account>());
  // Calling this also records the field, which stays recorded until a whole save succeeds. If
  // 'Anna' fails to replace the saved 'Ann' and the user types 'Ann' again, the texts are equal
  // but 'Ann' is still sent.
  const mustSend = (field: keyof Account, value: string) => {
    if (value !== saved[field]) unconfirmed.add(field);
    return unconfirmed.has(field);
  };

  // Another device has changed the account. What was typed here stays.
  const [shown, setShown] = useState(account);
  // Compared by reference during rendering. Setting the state here makes React render again at
  // once, and the comparison is then equal, which ends the loop.
  if (account !== shown) {
    const isTouched = (field: keyof Account) =>
      unconfirmed.has(field) || draft[field] !== saved[field];
    const untouched = Object.entries(account).filter(
      ([field]) => !isTouched(field as keyof Account),
    );
    setShown(account);
    // Touched fields get the new stored value too, so later comparisons are made against the
    // latest account, not the one the form opened with.
    setSaved(account);
    set(Object.fromEntries(untouched));
  }

  const save = async () => {
    const newUsername = sanitizeUsername(draft.username);
    // A user name that is empty after cleaning is not sent, while the other fields are still
    // saved.
    if (newUsername && mustSend('username', newUsername)) {
      const stored = await updateUsername.mutateAsync({ newUsername });
      const usernameChangedAt = stored.username_last_changed_at;
      // The new change date reaches UsernameField through this state, so the waiting period shows
      // without waiting for a refetch.
      setSaved((before) => ({ ...before, username: newUsername, usernameChangedAt }));
      // Shows the cleaned form that was sent in place of the text as typed.
      set({ username: newUsername });
    }
    const name = draft.name.trim();
    // Spreading false adds no keys, so only the fields to be sent end up in the object, which may
    // be empty.
    const changes = {
      ...(mustSend('name', name) && { name }),
      ...(mustSend('gender', draft.gender) && { gender: draft.gender }),
    };
    await saveProfile.mutateAsync(changes);
    // Reached only when both requests have succeeded; a rejection earlier keeps the fields marked
    // for the next attempt.
    unconfirmed.clear();
    setSaved((before) => ({ ...before, ...changes }));
    showToast({ message: t('profile.changesSaved'), icon: 'check_circle' });
  };

  /** Only the refusals of a user name are worded for people. */
  const explain = (error: unknown) => {
    if (isNetworkError(error)) return showError(t('common.connectionErrorDesc'));
    // RequestError is ruled out so that its message isn't shown; an empty message also falls back
    // to the general text.
    const isWorded = error instanceof Error && !(error instanceof RequestError);
    showError((isWorded && error.message) || t('profile.saveError'));
  };

  return (
    <div className="flex flex-col gap-6">
      <IdentityCard
        name={draft.name || account.email.split('@')[0]}
        username={sanitizeUsername(draft.username)}
      />
      <SettingsCard title={t('profile.accountData')}>
        <form
          noValidate
          onSubmit={(event) => event.preventDefault()}
          className="flex flex-col gap-4 p-4"
        >
          <UsernameField value={draft.username} onChange={set('username')} saved={saved} />
          <TextInput
            label={t('profile.fullName')}
            value={draft.name}
            onChange={set('name')}
            maxLength={MAX_NAME_LENGTH}
            autoComplete="name"
          />
          <TextInput
            label={t('profile.email')}
            value={account.email}
            disabled
            hint={
              <span className="flex items-center gap-1">
                <Icon name="lock" size={16} />
                {t('profile.verified')}
              </span>
            }
          />
          <Select
            label={t('profile.gender')}
            value={draft.gender}
            onChange={set('gender')}
            options={[
              { value: 'male', label: t('profile.genderMale') },
              { value: 'female', label: t('profile.genderFemale') },
              { value: 'prefer_not_to_say', label: t('profile.genderPreferNotToSay') },
            ]}
          />
          <SaveButton icon="save" onPress={save} onError={explain}>
            {t('profile.saveChanges')}
          </SaveButton>
        </form>
      </SettingsCard>
      <AccessCard email={account.email} />
    </div>
  );
}
