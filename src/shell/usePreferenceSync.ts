import { useEffect, useRef } from 'react';
import { useOfflineStore } from '@/core/offline';
import { settlePreferences, usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';

/** Keeps the account's preferences in step with the language and with the connection. */
export function usePreferenceSync() {
  const { language } = useTranslation();
  const known = useRef(language);
  useEffect(() => {
    if (known.current === language) return;
    known.current = language;
    void usePreferencesStore.getState().updatePreferences({ language });
  }, [language]);

  const settled = useOfflineStore(({ online, pending }) => online && pending === 0);
  useEffect(() => {
    if (settled) void settlePreferences();
  }, [settled]);
}
