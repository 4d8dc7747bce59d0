/*
 * Turns amounts, currency codes and dates into text for the chosen language. Both money functions
 * share one cache of formatters, filled on first use, while the date formatters are built once per
 * language at load. Missing values get a fallback: no amount counts as 0, no currency as USD, no
 * day as empty text.
 */
import { type DayKey, parseDay } from '@/core/dates';
import type { Language } from '@/core/texts';

const MONEY = { es: 'es-CO', en: 'en-US' } as const;
const DATE = { es: 'es-ES', en: 'en-US' } as const;

/** Making a formatter costs far more than using it, and lists format every row. */
const formatters = new Map<string, Intl.NumberFormat>();

/**
 * A malformed currency code makes the constructor throw a RangeError before anything is cached.
 * The cap of two decimals leaves the currency's own minimum alone, so 0.5 JPY reads ¥0.5.
 */
function moneyFormatter(locale: string, currency: string): Intl.NumberFormat {
  const key = `${locale} ${currency}`;
  const known = formatters.get(key);
  if (known) return known;
  const made = new Intl.NumberFormat(locale, {
    style: 'currency',
    currency,
    maximumFractionDigits: 2,
  });
  formatters.set(key, made);
  return made;
}

export const formatCurrency = (
  amount: number | null | undefined,
  currency: string | null | undefined,
  language: Language,
) => moneyFormatter(MONEY[language], currency || 'USD').format(amount || 0);

/** The sign that stands beside an amount field. */
export function currencySymbol(currency: string | null | undefined): string {
  // `Intl` rejects malformed codes, and the dollar sign then stands in; `formatCurrency` lets the
  // same error through.
  try {
    const parts = moneyFormatter('en', currency || 'USD').formatToParts(0);
    return parts.find(({ type }) => type === 'currency')?.value ?? '$';
  } catch {
    return '$';
  }
}

const dateFormatters = (parts: Intl.DateTimeFormatOptions) => ({
  es: new Intl.DateTimeFormat(DATE.es, parts),
  en: new Intl.DateTimeFormat(DATE.en, parts),
});
const days = dateFormatters({ day: 'numeric', month: 'short', year: 'numeric' });
const shortDays = dateFormatters({ day: 'numeric', month: 'short' });
const months = dateFormatters({ month: 'short', year: 'numeric' });

/** An unreadable day comes back as it is. */
export function formatDisplayDate(day: DayKey | null | undefined, language: Language): string {
  const date = parseDay(day);
  return date ? days[language].format(date) : (day ?? '');
}

export const formatDayAndMonth = (day: Date, language: Language) => shortDays[language].format(day);

/**
 * Spanish writes months in lower case, so "ene 2026" becomes "Ene 2026".
 */
export function formatMonth(day: Date, language: Language): string {
  const text = months[language].format(day);
  return text.charAt(0).toUpperCase() + text.slice(1);
}
