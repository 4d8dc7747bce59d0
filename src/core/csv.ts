type Cell = string | number | boolean | null | undefined;

export function csvCell(value: Cell): string {
  const text = String(value ?? '');
  return /[",\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

/** Line feeds between the rows, none after the last. */
export const toCsv = (rows: readonly (readonly Cell[])[]) =>
  rows.map((cells) => cells.map(csvCell).join(',')).join('\n');
