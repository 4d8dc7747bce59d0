import type { Language } from '@/core/texts';

const LOCALE = { es: 'es-ES', en: 'en-US' } as const;
const DECIMAL = { es: ',', en: '.' } as const;

/**
 * Reads an amount typed with a comma or a point. With both, the last one divides off the decimals. A single one
 * does too, unless it is the language's mark for thousands with exactly three digits behind it: then 1.500 is
 * one thousand five hundred in Spanish. Gives `null` for anything that isn't a number.
 */
export function parseAmount(text: string, language: Language): number | null {
  const compact = text.replace(/[\s\u00a0\u202f']/g, '');
  if (!/^-?[\d.,]*\d[\d.,]*$/.test(compact)) return null;

  const mark = Math.max(compact.lastIndexOf(','), compact.lastIndexOf('.'));
  const used = compact[mark];
  const hasBoth = compact.includes(',') && compact.includes('.');
  const repeated = used !== undefined && compact.indexOf(used) !== mark;
  const groups =
    used !== undefined &&
    !hasBoth &&
    (repeated || (used !== DECIMAL[language] && /^-?[1-9]\d{0,2}[.,]\d{3}$/.test(compact)));

  const whole = (mark < 0 || groups ? compact : compact.slice(0, mark)).replace(/[.,]/g, '');
  const decimals = mark < 0 || groups ? '' : compact.slice(mark + 1);
  return Number(`${whole || '0'}.${decimals || '0'}`);
}

/** An amount as the language writes it, with at most `decimals` digits behind the mark. */
export function formatAmount(amount: number, language: Language, decimals = 2): string {
  return new Intl.NumberFormat(LOCALE[language], {
    maximumFractionDigits: decimals,
    minimumFractionDigits: Number.isInteger(amount) ? 0 : decimals,
    useGrouping: 'always',
  } as Intl.NumberFormatOptions).format(amount);
}
