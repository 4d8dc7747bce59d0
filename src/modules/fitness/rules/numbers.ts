/** Reads what people type: a comma is a decimal mark. 0 for anything that is no positive number. */
export function readDecimal(value: unknown): number {
  const number = Number.parseFloat(String(value ?? '').replace(',', '.'));
  return Number.isFinite(number) && number > 0 ? number : 0;
}

export const toTenths = (value: number) => Math.round(value * 10) / 10;
