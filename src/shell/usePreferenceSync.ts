import { useEffect } from 'react';
import { useWhenSent } from '@/core/offline/useWhenSent';
import { settlePreferences, usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';

/** Keeps the account's preferences in step with the language and with the connection. */
export function usePreferenceSync() {
  const { language, changeLanguage } = useTranslation();
  useEffect(() => {
    const { preferences, updatePreferences } = usePreferencesStore.getState();
    if (preferences.language !== language) void updatePreferences({ language });
  }, [language]);

  const wanted = usePreferencesStore(({ preferences }) => preferences.language);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a choice made here is not yet in the document
  useEffect(() => {
    if (wanted !== language) changeLanguage(wanted);
  }, [wanted]);

  useWhenSent((pending) => {
    if (pending === 0) void settlePreferences();
  });
}
