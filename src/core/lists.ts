/** Missing values come last. */
export function compareTexts(one: string | null | undefined, other: string | null | undefined) {
  if (!one || !other) return Number(!one) - Number(!other);
  return one < other ? -1 : Number(one > other);
}

/**
 * Sorts rows by their creation. `Date.parse` drops the microseconds of the database, so the texts decide
 * between rows of the same millisecond. Rows that were queued together have equal texts, so their ids decide.
 */
export const oldestFirst = <Row extends { id: string; created_at: string }>(rows: Row[]) =>
  rows
    .map((row) => ({ row, time: Date.parse(row.created_at) }))
    .sort(
      (one, other) =>
        one.time - other.time ||
        compareTexts(one.row.created_at, other.row.created_at) ||
        compareTexts(one.row.id, other.row.id),
    )
    .map(({ row }) => row);

/** The list with the item added if it was missing, else removed. */
export const toggled = <Item>(list: readonly Item[], item: Item) =>
  list.includes(item) ? list.filter((other) => other !== item) : [...list, item];
