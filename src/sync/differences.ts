import { queryClient } from '@/core/data';
import { formatCurrency, formatDisplayDate } from '@/core/formats';
import type { SyncConflict } from '@/core/offline';
import type { ConflictWords } from '@/core/offline/names';
import type { Row } from '@/core/offline/operation';
import { isSame } from '@/core/offline/sameValues';
import type { Language, Translate } from '@/core/texts';

const files = import.meta.glob<ConflictWords>('../modules/*/conflictWords.ts', {
  eager: true,
  import: 'default',
});
const tables: ConflictWords = Object.assign({}, ...Object.values(files));

const ID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/;
const MONEY = /amount|balance|budget|goal/;
/** What a label tells about typing into its field. */
const TYPING_HINT = / \((opcional|optional)\)$| ?[*:]$/i;

/** A field in which the versions of a conflict differ, with the server's and the user's text. */
export interface Difference {
  field: string;
  texts: string[];
}

/**
 * `related` has what the server keeps of the row in other tables: the lists that the user has changed too,
 * by the names of their tables, the `currency` of the row's account and the `scale` of the grades.
 */
export function differences(
  { table, localRow, serverRow }: Pick<SyncConflict, 'table' | 'localRow' | 'serverRow'>,
  related: Row,
  { t, language }: { t: Translate; language: Language },
): Difference[] {
  const { new_lists, entered_in, ...columns } = localRow as Row;
  const change: Row = { ...columns, ...(new_lists as Row | undefined) };
  const stored: Row = { ...serverRow, ...related };
  const own: Row = { ...stored, ...change, ...(entered_in ? { currency: entered_in } : {}) };

  return Object.entries(tables[table] ?? {}).flatMap(([column, entry]) => {
    if (!(column in change && column in stored)) return [];
    const [label, words] = typeof entry === 'string' ? [entry] : entry;
    const inWords = (value: unknown, row: Row) => {
      if (typeof words === 'function') return words(t, value as never, row);
      const key = words?.[String(value)];
      return key ? t(key, '') : '';
    };
    const texts = Array.isArray(own[column])
      ? listTexts(
          [stored, own].map((row) => itemsOf(row[column]).map((item) => inWords(item, row))),
        )
      : [stored, own].map((row) => valueText(row, column, inWords, { t, language }));
    // Equal amounts may be in different currencies, and different grades mean the same on two scales.
    const isEqual =
      texts[0] === texts[1] && (isSame(stored[column], own[column]) || 'entered_scale' in change);
    return isEqual ? [] : [{ field: t(label, '').replace(TYPING_HINT, ''), texts }];
  });
}

function valueText(
  row: Row,
  column: string,
  inWords: (value: unknown, row: Row) => string,
  { t, language }: { t: Translate; language: Language },
): string {
  const value = row[column];
  if (value === null || value === undefined || value === '') return '';
  const { name, title } = ID.test(String(value)) ? (rowOf(value) ?? {}) : { name: value };
  const text = String(name ?? title ?? '');
  const known = inWords(text, row);
  if (known) return known;
  if (typeof value === 'boolean') return t(value ? 'common.yes' : 'common.no');
  if (typeof value === 'number') {
    const currency = MONEY.test(column) && (row.currency ?? rowOf(row.account_id)?.currency);
    return currency
      ? formatCurrency(value, String(currency), language)
      : value.toLocaleString(language);
  }
  if (/^\d{4}-\d\d-\d\dT/.test(text)) {
    return new Date(text).toLocaleString(language, { dateStyle: 'medium', timeStyle: 'short' });
  }
  return /^\d{4}-\d\d-\d\d$/.test(text) ? formatDisplayDate(text, language) : text;
}

/** An account, a subject or the like, if the device has it in a list. */
const rowOf = (id: unknown): Row | undefined =>
  queryClient
    .getQueryCache()
    .getAll()
    .flatMap(({ state: { data } }) => (Array.isArray(data) ? data : []))
    .find((row) => id && row?.id === id);

const itemsOf = (list: unknown): unknown[] => (Array.isArray(list) ? list : []);

/** The items that only one of two lists has, or all if just their order differs. */
function listTexts(lists: string[][]): string[] {
  const [stored = [], own = []] = lists;
  const only = [
    stored.filter((text) => !own.includes(text)),
    own.filter((text) => !stored.includes(text)),
  ];
  const isReordered = only.every((list) => list.length === 0) && String(stored) !== String(own);
  return (isReordered ? lists : only).map((list) => list.filter(Boolean).join(', '));
}
