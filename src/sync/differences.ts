import { queryClient } from '@/core/data';
import { formatCurrency, formatDisplayDate } from '@/core/formats';
import type { SyncConflict } from '@/core/offline';
import type { ConflictWords } from '@/core/offline/names';
import type { Row } from '@/core/offline/operation';
import { isSame } from '@/core/offline/sameValues';
import type { Language, Translate } from '@/core/texts';

/** Lists that a row is stored with, by the names of their tables. */
export type Lists = Record<string, Row[]>;

const files = import.meta.glob<ConflictWords>('../modules/*/conflictWords.ts', {
  eager: true,
  import: 'default',
});
const words: ConflictWords = Object.assign({}, ...Object.values(files));

const LONGEST_TEXT = 80;
const ID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/;
const APPEARANCE = /color|icon|theme|entered/;
const MONEY = /amount|balance|budget|goal/;

/** What differs between the versions of a conflict, as pairs of the server's and the user's text. */
export function differences(
  { table, localRow, serverRow }: Pick<SyncConflict, 'table' | 'localRow' | 'serverRow'>,
  storedLists: Lists,
  { t, language }: { t: Translate; language: Language },
): [string, string][] {
  const change = localRow && !Array.isArray(localRow) ? localRow : {};
  const stored: Row = { ...serverRow, ...storedLists };
  const own: Row = { ...serverRow, ...change, ...(change.new_lists as Lists | undefined) };
  const columns = [...Object.keys(change), ...Object.keys(storedLists)].filter(
    (column) => !APPEARANCE.test(column) && !isSame(stored[column], own[column]),
  );
  const pairs = columns.map((column) => {
    const word = (value: unknown) => inWords(table, column, value, t).slice(0, LONGEST_TEXT);
    return Array.isArray(own[column])
      ? listTexts([stored, own].map((row) => itemsOf(row[column]).map(word)))
      : [stored, own].map((row) => valueText(row, column, word, language));
  });
  return pairs.filter((pair) => pair.some(Boolean)) as [string, string][];
}

/** Empty where the module has no words for the value: it is then shown as it is stored. */
function inWords(table: string, column: string, value: unknown, t: Translate): string {
  const known = words[table]?.[column];
  if (typeof known === 'function') return known(t, value as never);
  const key = known?.[String(value)];
  return key ? t(key, '') : '';
}

function valueText(row: Row, column: string, word: (text: string) => string, language: Language) {
  const value = row[column];
  if (typeof value === 'number') {
    const currency = MONEY.test(column) && (row.currency ?? rowOf(row.account_id)?.currency);
    return currency
      ? formatCurrency(value, String(currency), language)
      : value.toLocaleString(language);
  }
  if (typeof value !== 'string' || !value) return '';
  if (/^\d{4}-\d\d-\d\dT/.test(value)) {
    return new Date(value).toLocaleString(language, { dateStyle: 'medium', timeStyle: 'short' });
  }
  if (/^\d{4}-\d\d-\d\d$/.test(value)) return formatDisplayDate(value, language);
  const { name, title } = ID.test(value) ? (rowOf(value) ?? {}) : { name: value };
  const text = String(name ?? title ?? '');
  return word(text) || text.slice(0, LONGEST_TEXT);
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
