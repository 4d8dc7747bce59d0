const NUMBER = String.raw`\d+\s+\d+\s*/\s*\d+|\d+\s*/\s*\d+|\d+(?:[.,]\d+)?`;
const QUANTITY = new RegExp(
  String.raw`^(${NUMBER})(?:(\s*[-–]\s*|\s+(?:a|o|to|or)\s+)(${NUMBER}))?\s*(.*)$`,
  's',
);

/** Of `2`, `0,5`, `1/2` or `1 1/2`. A comma is a decimal comma. */
function valueOfNumber(text: string): number {
  const [, whole = 0, above, below] = /^(?:(\d+)\s+)?(\d+)\s*\/\s*(\d+)$/.exec(text) ?? [];
  if (above === undefined) return Number(text.replace(',', '.'));
  return Number(whole) + Number(above) / (Number(below) || 1);
}

/** At most two decimals. Going through the exponent rounds 1.005 up, as on paper. */
export const writeNumber = (value: number) =>
  String(Math.round(Number(`${value.toFixed(8)}e2`)) / 100);

/** Scales the number or range that an amount begins with; any other amount stays as it is. */
export function scaleAmount(amount: string, factor: number): string {
  const [, from, dash, to, rest] = QUANTITY.exec(amount.trim()) ?? [];
  if (from === undefined || !factor || factor === 1) return amount;
  const scaled = (number: string) => writeNumber(valueOfNumber(number) * factor);
  return `${scaled(from)}${to ? `${dash}${scaled(to)}` : ''} ${rest}`.trim();
}

/** The least and the most that an amount asks for, which differ in a range, and its unit. */
export function readAmount(amount: string) {
  const [, from, , to, rest = ''] = QUANTITY.exec(amount.replace(/^[.,](?=\d)/, '0.')) ?? [];
  if (from === undefined) return undefined;
  const unit = rest
    .replace(/^[\d.,]+/, '')
    .trim()
    .toLowerCase();
  return { least: valueOfNumber(from), most: valueOfNumber(to ?? from), unit };
}

/** An amount as the editor's two fields show it. */
export function splitAmount(amount: string) {
  const [, quantity = '', unit = ''] = /^([\d.][\d.,/\s–-]*)?(.*)$/s.exec(amount.trim()) ?? [];
  return { quantity: quantity.trim(), unit };
}
