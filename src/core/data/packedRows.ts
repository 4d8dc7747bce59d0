export type Row = Record<string, unknown>;

/**
 * The values of a column, such as `['a', 'b', 'a']`. Where many rows have the same value, each value is there once,
 * with its place for every row: `{ distinct: ['a', 'b'], places: [0, 1, 0] }`.
 */
type Column = unknown[] | { distinct: unknown[]; places: Uint32Array };

/**
 * A list of rows, column by column. IndexedDB stores and reads a long list several times faster in this form, and
 * equal values take up memory only once.
 */
export interface PackedRows {
  count: number;
  columns: [name: string, column: Column][];
}

export function packRows(rows: readonly Row[]): PackedRows {
  const names = new Set<string>();
  for (const row of rows) for (const name in row) names.add(name);
  return {
    count: rows.length,
    columns: [...names].map((name) => [name, packColumn(rows.map((row) => row[name]))]),
  };
}

function packColumn(values: unknown[]): Column {
  const places = new Uint32Array(values.length);
  const known = new Map<unknown, number>();
  const distinct: unknown[] = [];
  for (const [at, value] of values.entries()) {
    // The database's texts never hold `\0`, so none of them is taken for an object.
    const key = typeof value === 'object' && value ? `\0${JSON.stringify(value)}` : value;
    let place = known.get(key);
    if (place === undefined) {
      place = distinct.push(value) - 1;
      if (distinct.length > values.length / 2) return values;
      known.set(key, place);
    }
    places[at] = place;
  }
  return { distinct, places };
}

export function unpackRows({ count, columns }: PackedRows): Row[] {
  // Copies of one blank row share its layout. Rows that grow key by key are several times slower to
  // build and to read.
  const blank = Object.fromEntries(columns.map(([name]) => [name, null]));
  const rows: Row[] = Array.from({ length: count }, () => ({ ...blank }));
  for (const [name, column] of columns) {
    const valueAt = Array.isArray(column)
      ? (at: number) => column[at]
      : (at: number) => column.distinct[column.places[at] ?? 0];
    rows.forEach((row, at) => {
      const value = valueAt(at);
      // A row entered offline may lack a column that the others have.
      if (value === undefined) delete row[name];
      else row[name] = value;
    });
  }
  return rows;
}
