import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react';
import { db } from '../data/database';
import { writeLocal } from '../device/localValues';
import { loadCount, subscribe } from './documents';
import type { Language, Translate } from './keys';
import { isLanguage, LANGUAGE_KEY, storedLanguage, translator } from './lookup';

interface Translation {
  language: Language;
  /** Any code but `es` and `en` is ignored. */
  changeLanguage: (code: string) => void;
  t: Translate;
}

const outside: Translation = {
  language: 'es',
  changeLanguage: () => {},
  t: ((_key: string, fallback?: unknown) =>
    typeof fallback === 'string' ? fallback : '') as Translate,
};

const TranslationContext = createContext(outside);

export const useTranslation = () => useContext(TranslationContext);

export function TranslationProvider({ children }: { children: ReactNode }) {
  const [language, setLanguage] = useState(storedLanguage);
  const loads = useSyncExternalStore(subscribe, loadCount, loadCount);

  useEffect(() => {
    const root = document.documentElement;
    // Even the same language, set again, restyles the whole page.
    if (root.lang !== language) root.lang = language;
    try {
      localStorage.setItem(LANGUAGE_KEY, language);
    } catch {
      // The choice then lasts as long as the page.
    }
  }, [language]);

  const changeLanguage = useCallback((code: string) => {
    if (!isLanguage(code)) return;
    writeLocal('language_chosen', 'true');
    setLanguage(code);
    void tellAccount(code);
  }, []);

  const t = useMemo(() => translator(language), [language]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new value after each load shows its texts
  const value = useMemo(
    () => ({ language, changeLanguage, t }),
    [language, changeLanguage, t, loads],
  );

  return <TranslationContext value={value}>{children}</TranslationContext>;
}

/** Mails are written in the account's language; a failure changes nothing on the page. */
async function tellAccount(language: Language) {
  try {
    const { data } = await db.auth.getSession();
    if (data.session) await db.auth.updateUser({ data: { language } });
  } catch {}
}
