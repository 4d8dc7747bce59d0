/** Between the two numbers of a range. */
export const RANGE_WORDS = 'a|o|ó|to|or';
const NUMBER = String.raw`\d+\s+\d+\s*/\s*\d+|\d+\s*/\s*\d+|\d+(?:[.,]\d+)?`;
const QUANTITY = new RegExp(
  String.raw`^(${NUMBER})(?:(\s*[-–]\s*|\s+(?:${RANGE_WORDS})\s+)(${NUMBER}))?\s*(.*)$`,
  's',
);

/** Of `2`, `0,5`, `1/2` or `1 1/2`. A comma is a decimal comma. */
function valueOfNumber(text: string): number {
  const [, whole = 0, above, below] = /^(?:(\d+)\s+)?(\d+)\s*\/\s*(\d+)$/.exec(text) ?? [];
  if (above === undefined) return Number(text.replace(',', '.'));
  return Number(whole) + Number(above) / (Number(below) || 1);
}

/** Pasted recipes write `½` and `1½`. */
export const spellFractions = (text: string) =>
  text.replace(
    /\s*([¼-¾⅐-⅞])/g,
    (_, sign: string) => ` ${sign.normalize('NFKD').replace('⁄', '/')}`,
  );

const GROUPED = /(?<![\d.,])[1-9]\d{0,2}([.,])\d{3}(?:\1\d{3})*(?!\d)/g;
const SMALL_UNIT =
  /^[\d.,\s–-]+(?:(?:a|o|ó|to|or) [\d., ]+)?(?:m?g|grs?|gramo?s?|ml|cc)(?!\p{L})/iu;

/** Nobody weighs thousandths of a gram: `1,000 g` is a thousand, while `1,250 kg` has decimals. */
function withoutGrouping(amount: string) {
  const [measure] = SMALL_UNIT.exec(amount) ?? [''];
  const plain = measure.replace(GROUPED, (number) => number.replace(/\D/g, ''));
  return plain + amount.slice(measure.length);
}

/** `1½`, `1-1/2` and `1 y 1/2` are all `1 1/2`; read otherwise, only their 1 would count. */
function matchQuantity(amount: string) {
  const plain = /^\d/.test(amount) ? spellFractions(withoutGrouping(amount)) : amount;
  return QUANTITY.exec(plain.replace(/^([1-9]\d*)(?:-| y | and )(?=[1-7]\/[2-8]\b)/, '$1 ')) ?? [];
}

/** At most two decimals. Going through the exponent rounds 1.005 up, as on paper. */
export const writeNumber = (value: number) =>
  String(Math.round(Number(`${value.toFixed(8)}e2`)) / 100);

/** Scales the number or range that an amount begins with; any other amount stays as it is. */
export function scaleAmount(amount: string, factor: number): string {
  const [, from, dash, to, rest] = matchQuantity(amount.trim());
  if (from === undefined || !factor || factor === 1) return amount;
  const scaled = (number: string) => writeNumber(valueOfNumber(number) * factor);
  return `${scaled(from)}${to ? `${dash}${scaled(to)}` : ''} ${rest}`.trim();
}

/** The least and the most that an amount asks for, which differ in a range, and its unit. */
export function readAmount(amount: string) {
  const [, from, , to, rest = ''] = matchQuantity(amount.replace(/^[.,](?=\d)/, '0.'));
  if (from === undefined) return undefined;
  const unit = rest
    .replace(/^[\d.,]+/, '')
    .trim()
    .toLowerCase();
  return { least: valueOfNumber(from), most: valueOfNumber(to ?? from), unit };
}

const FIELDS = new RegExp(
  String.raw`^([\d.](?:[\d.,/\s–-]|(?<=\s)(?:${RANGE_WORDS})(?=\s+\d))*)?(.*)$`,
  's',
);

/** An amount as the editor's two fields show it. */
export function splitAmount(amount: string) {
  const [, quantity = '', unit = ''] = FIELDS.exec(spellFractions(amount).trim()) ?? [];
  return { quantity: quantity.trim(), unit };
}
