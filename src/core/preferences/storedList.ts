import { must } from '../data';
import { ownRows } from '../data/ownRows';
import { exclusively } from '../device/locks';
import { withChanges } from './changes';
import { savePreferences, type UserPreferences, usePreferencesStore } from './index';
import { readQueued, readUnsent } from './unsent';

/** Changes a list of the preferences, starting from the server's version. Throws if that can't be read. */
export const changeStoredList = <Item>(
  userId: string,
  key: keyof UserPreferences,
  change: (list: Item[]) => Item[],
) =>
  exclusively(`preferences_${key}`, async () => {
    const waiting = [...(await readQueued(userId)), ...readUnsent(userId)];
    const row = await must(
      ownRows('app_user_preferences').select(userId, 'preferences').maybeSingle(),
    );
    const document = withChanges((row?.preferences ?? {}) as Partial<UserPreferences>, waiting);
    const stored = (Array.isArray(document[key]) ? document[key] : []) as Item[];
    // Saving sends the difference from the store, which may lack what another device has changed.
    usePreferencesStore.setState(({ preferences }) => ({
      preferences: { ...preferences, [key]: stored },
    }));
    const list = change(stored);
    await savePreferences({ [key]: list });
    return list;
  });
