import type { Language } from '@/core/texts';

const LOCALE = { es: 'es-ES', en: 'en-US' } as const;
const DECIMAL = { es: ',', en: '.' } as const;
const GROUP = { es: '.', en: ',' } as const;

/** The digits of an amount. `fraction` is empty right after the decimal mark, undefined without one. */
export interface Digits {
  sign: string;
  whole: string;
  fraction?: string | undefined;
}

const CURRENCY = /^(-?)(?:[A-Z]{3}|[A-Z]{0,2}\p{Sc}|S\/)|(?:[A-Z]{3}|[A-Z]{0,2}\p{Sc})$/gu;
const PLAIN = /^(-?)(\d*)(?:[.,](\d{0,2}))?$/;
const GROUPED = /^(-?)([1-9]\d{0,2}([.,])\d{3}(?:\3\d{3})*)(?:(?!\3)[.,](\d{0,2}))?$/;

/**
 * Reads a whole text, written with a comma or a point in any language. Money has at most two decimals, so
 * three digits after a mark are a group. Null for a text that could be misread.
 */
export function readDigits(text: string): Digits | null {
  const compact = text
    .replace(/\s/g, '')
    .replace(CURRENCY, '$1')
    // Millions are also marked with an apostrophe: 1'500.000.
    .replace(/['’´](?=\d{3}(?:([.,])\d{3})?)/g, (_, mark = '') => mark);
  const [, sign, whole, fraction] = PLAIN.exec(compact) ?? [];
  if (whole !== undefined) return { sign: sign ?? '', whole, fraction };
  const [, minus = '', groups, , cents] = GROUPED.exec(compact) ?? [];
  return groups ? { sign: minus, whole: groups.replace(/\D/g, ''), fraction: cents } : null;
}

/**
 * Reads a field that showed `writeDigits` after one key, which ends at `caret` (empty for a deletion).
 * The group marks in it are the field's own; a typed mark of either kind begins the decimals.
 */
export function readKeystroke(
  text: string,
  key: string,
  caret: number,
  language: Language,
): Digits | null {
  const decimal = DECIMAL[language];
  const marked = /[.,]/.test(key) ? text.slice(0, caret - 1) + decimal + text.slice(caret) : text;
  const bare = marked.replaceAll(GROUP[language], '');
  // A third digit at the end shows that the mark was meant for thousands.
  const isGroup = caret === text.length && /^-?[1-9]\d*[.,]\d{3}$/.test(bare);
  const plain = isGroup ? bare.replace(decimal, '') : bare;
  return PLAIN.test(plain) ? readDigits(plain) : null;
}

export const writeDigits = ({ sign, whole, fraction }: Digits, language: Language) =>
  sign +
  whole.replace(/\B(?=(\d{3})+$)/g, GROUP[language]) +
  (fraction === undefined ? '' : DECIMAL[language] + fraction);

/** Null while there is no digit. */
export const amountOf = ({ sign, whole, fraction }: Digits) =>
  whole || fraction ? Number(`${sign}${whole || 0}.${fraction || 0}`) : null;

/** Where the caret belongs in the regrouped text: before the same digits as in the typed one. */
export function caretIn(written: string, after: string, language: Language): number {
  let left = after.replaceAll(GROUP[language], '').length;
  let caret = written.length;
  while (left > 0 && caret > 0) if (written[--caret] !== GROUP[language]) left--;
  return written[caret - 1] === GROUP[language] ? caret - 1 : caret;
}

/** An amount as the language writes it, with at most `decimals` digits behind the mark. */
export function formatAmount(amount: number, language: Language, decimals = 2): string {
  return new Intl.NumberFormat(LOCALE[language], {
    maximumFractionDigits: decimals,
    minimumFractionDigits: Number.isInteger(amount) ? 0 : decimals,
    useGrouping: 'always',
  } as Intl.NumberFormatOptions).format(amount);
}
