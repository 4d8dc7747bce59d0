import { useState } from 'react';
import { holdsAlready } from '@/core/offline/sameValues';

type Columns = Record<string, unknown>;

/**
 * What the user changes in a stored row. The other fields follow the row, which is read again while the
 * form is open and may be another device's by then.
 */
export function useEdits<Edited extends object>(stored: object | null | undefined) {
  const [edits, setEdits] = useState<Partial<Edited>>({});
  const [seen, setSeen] = useState<Columns>({});

  const edit = (changes: Partial<Edited>) => {
    setEdits({ ...edits, ...changes });
    const before = Object.keys(changes).map((column) => [
      column,
      (stored as Columns | undefined)?.[column],
    ]);
    setSeen({ ...Object.fromEntries(before), ...seen });
  };
  const forget = () => {
    setEdits({});
    setSeen({});
  };
  /** What saving `columns` would replace in the latest row although the user hasn't seen it; `shown` since. */
  const unseenIn = (
    latest: object | null | undefined,
    columns: Partial<Edited>,
    shown: Partial<Edited> = {},
  ) => {
    const known: Columns = { ...seen, ...shown };
    const isUnseen = ([column, value]: [string, unknown]) =>
      column in seen &&
      String(value ?? '') !== '' &&
      ![columns as Columns, known].some((row) =>
        holdsAlready({ value }, { value: row[column] ?? null }),
      );
    return Object.fromEntries(Object.entries(latest ?? {}).filter(isUnseen)) as Partial<Edited>;
  };
  return { edits, edit, forget, unseenIn };
}
