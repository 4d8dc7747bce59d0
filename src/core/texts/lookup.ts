import { documentOf, loadTexts } from './documents';
import type { Language, Text, TextKey, Translate } from './keys';

export const LANGUAGE_KEY = 'app_language';

export const isLanguage = (code: unknown): code is Language => code === 'es' || code === 'en';

export function storedLanguage(): Language {
  try {
    return localStorage.getItem(LANGUAGE_KEY) === 'en' ? 'en' : 'es';
  } catch {
    return 'es';
  }
}

function walk(document: unknown, path: string[]): unknown {
  return path.reduce<unknown>(
    (value, part) =>
      typeof value === 'object' && value !== null && Object.hasOwn(value, part)
        ? (value as Record<string, unknown>)[part]
        : undefined,
    document,
  );
}

const isGroup = (value: unknown) => typeof value === 'object' && !Array.isArray(value);

const reported = new Set<string>();

function reportMissing(name: string) {
  if (reported.has(name)) return;
  reported.add(name);
  console.error(`Missing text: ${name}`);
}

function lookUp(language: Language, key: string, fallback?: string): unknown {
  if (!key) return '';
  const [namespace = '', ...path] = key.split('.');
  const other = language === 'es' ? 'en' : 'es';

  const document = documentOf(language, namespace);
  if (document === undefined) void loadTexts(language, namespace);

  const value = walk(document, path) ?? walk(documentOf(other, namespace), path);
  if (value === undefined) {
    if (import.meta.env.DEV && document !== undefined) reportMissing(`${language}/${key}`);
    return fallback ?? '';
  }
  return isGroup(value) && fallback !== undefined ? fallback : value;
}

/** The lookup of one language. Placeholders such as `{n}` stay for the caller to fill. */
export const translator = (language: Language): Translate =>
  // The key types say what each path holds.
  ((key: string, fallback?: string) => lookUp(language, key, fallback)) as Translate;

/** For code outside components; it follows the language kept on the device. */
export const translate: Translate = (key, fallback) => translator(storedLanguage())(key, fallback);

/** A text for notices and errors that may arise before any screen has loaded its catalogue. */
export async function fetchText<Key extends TextKey>(key: Key): Promise<Text<Key, undefined>> {
  await loadTexts(storedLanguage(), key.slice(0, key.indexOf('.')));
  return translate(key);
}
