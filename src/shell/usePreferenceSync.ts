import { useEffect } from 'react';
import { useWhenSent } from '@/core/offline/useWhenSent';
import { settlePreferences, usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';

/** Keeps the language the same in the page and in the user's preferences, and sends unsent preferences. */
export function usePreferenceSync() {
  const { language, changeLanguage } = useTranslation();
  useEffect(() => {
    const { preferences, updatePreferences } = usePreferencesStore.getState();
    if (preferences.language !== language) void updatePreferences({ language });
  }, [language]);

  const wanted = usePreferencesStore(({ preferences }) => preferences.language);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a language chosen here isn't in the preferences yet
  useEffect(() => {
    if (wanted !== language) changeLanguage(wanted);
  }, [wanted]);

  useWhenSent((pending) => {
    if (pending === 0) void settlePreferences();
  });
}
