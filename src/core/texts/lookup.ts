import { documentOf, loadTexts } from './documents';
import type { Language, Text, TextKey, TextValues, Translate } from './keys';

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

/** In one pass, so that a value containing `{n}` or `$&` stays as typed. A placeholder without a value stays too. */
export const fillText = (text: string, values: TextValues) =>
  text.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : placeholder,
  );

/** The lookup of one language: `t(key)`, `t(key, { n: 3 })` or `t(key, 'fallback')`. */
export const translator = (language: Language): Translate =>
  // The key types say what each path holds.
  ((key: string, second?: string | TextValues) => {
    if (typeof second !== 'object') return lookUp(language, key, second);
    const text = lookUp(language, key);
    return typeof text === 'string' ? fillText(text, second) : text;
  }) as Translate;

/** For code outside components; it follows the language kept on the device. */
export const translate: Translate = (key, second) => translator(storedLanguage())(key, second);

/** A text for notices and errors that may arise before any screen has loaded its catalogue. */
export async function fetchText<Key extends TextKey>(
  key: Key,
  values?: TextValues,
): Promise<Text<Key, undefined>> {
  await loadTexts(storedLanguage(), key.slice(0, key.indexOf('.')));
  return translate(key, values);
}
