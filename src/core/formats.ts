import { type DayKey, parseDay } from './dates';
import type { Language } from './texts';

const MONEY = { es: 'es-CO', en: 'en-US' } as const;
const DATE = { es: 'es-ES', en: 'en-US' } as const;

/** Making a formatter costs far more than using it, and lists format every row. */
function keepMade<Formatter>(make: (locale: string, form: string) => Formatter) {
  const made = new Map<string, Formatter>();
  return (locale: string, form: string) => {
    const key = `${locale} ${form}`;
    const formatter = made.get(key) ?? make(locale, form);
    made.set(key, formatter);
    return formatter;
  };
}

const money = keepMade(
  (locale, currency) =>
    new Intl.NumberFormat(locale, { style: 'currency', currency, maximumFractionDigits: 2 }),
);

const FORMS = {
  day: { day: 'numeric', month: 'short', year: 'numeric' },
  dayAndMonth: { day: 'numeric', month: 'short' },
  month: { month: 'short', year: 'numeric' },
} as const;

const dates = keepMade(
  (locale, form) => new Intl.DateTimeFormat(locale, FORMS[form as keyof typeof FORMS]),
);

export const formatCurrency = (
  amount: number | null | undefined,
  currency: string | null | undefined,
  language: Language,
) => money(MONEY[language], currency || 'USD').format(amount || 0);

/** The sign that stands beside an amount field. */
export function currencySymbol(currency: string | null | undefined): string {
  try {
    const parts = money('en', currency || 'USD').formatToParts(0);
    return parts.find(({ type }) => type === 'currency')?.value ?? '$';
  } catch {
    return '$';
  }
}

/** An unreadable day comes back as it is. */
export function formatDisplayDate(day: DayKey | null | undefined, language: Language): string {
  const date = parseDay(day);
  return date ? dates(DATE[language], 'day').format(date) : (day ?? '');
}

export const formatDayAndMonth = (day: Date, language: Language) =>
  dates(DATE[language], 'dayAndMonth').format(day);

export function formatMonth(day: Date, language: Language): string {
  const text = dates(DATE[language], 'month').format(day);
  return text.charAt(0).toUpperCase() + text.slice(1);
}

const SIZE_UNITS = ['B', 'KB', 'MB', 'GB'];

/** `1.5 KB`, in steps of 1024. */
export function formatFileSize(bytes: number | null | undefined): string {
  if (!bytes || bytes < 1) return '0 B';
  const step = Math.min(Math.floor(Math.log2(bytes) / 10), SIZE_UNITS.length - 1);
  return `${Number((bytes / 1024 ** step).toFixed(1))} ${SIZE_UNITS[step]}`;
}

/** `04:05`; the minutes go on past 59. */
export const formatCountdown = (seconds: number) =>
  [seconds / 60, seconds % 60].map((part) => String(Math.floor(part)).padStart(2, '0')).join(':');

/** For searching: neither accents nor capitals count. */
export const foldText = (text: string) =>
  text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/** `finderOf('fisica')('Física', note)` is true: one of the texts matches. An empty search matches all. */
export function finderOf(typed: string) {
  const wanted = foldText(typed);
  return (...texts: (string | null | undefined)[]) =>
    wanted === '' || texts.some((text) => text && foldText(text).includes(wanted));
}

const ACCENTED: Record<string, string> = {
  a: '[aà-åÀ-Å]',
  c: '[cçÇ]',
  e: '[eè-ëÈ-Ë]',
  i: '[iì-ïÌ-Ï]',
  n: '[nñÑ]',
  o: '[oò-öÒ-Ö]',
  u: '[uù-üÙ-Ü]',
  y: '[yýÿÝ]',
};

/** The embedded server allows 200 characters for all patterns of a request together. */
const LONGEST_PATTERN = 160;

/**
 * The typed text as a regular expression that also finds accented letters, because not every database can
 * ignore accents by itself. In a long text any letter stands for one that may have an accent; a very long one is cut.
 */
export function searchPattern(typed: string): string {
  const letters = [...foldText(typed)];
  const literal = (letter: string) => letter.replace(/[\\^$.*+?()[\]{}|]/, '\\$&');
  const exact = letters.map((letter) => ACCENTED[letter] ?? literal(letter)).join('');
  if (exact.length <= LONGEST_PATTERN) return exact;

  let pattern = '';
  for (const letter of letters) {
    const next = pattern + (letter in ACCENTED ? '.' : literal(letter));
    if (next.length > LONGEST_PATTERN) break;
    pattern = next;
  }
  return pattern;
}
