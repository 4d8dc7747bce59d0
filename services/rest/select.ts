/*
 * Reads the select parameter into a tree of columns and embedded lists. One reader moves through
 * the whole text: parseSelect takes the outer items, and readItem calls itself for those between
 * an embed's parentheses. So id,posts!inner(title) becomes a column and an inner embed that holds
 * one column.
 */
import { unsupported } from './errors.ts';
import { type Field, Reader, readField } from './reader.ts';

export interface ColumnItem {
  kind: 'column';
  field: Field;
  alias: string | undefined;
  cast: string | undefined;
}

export interface EmbedItem {
  kind: 'embed';
  name: string;
  alias: string | undefined;
  /** A column, key or table that tells several ways between two tables apart. */
  hint: string | undefined;
  isInner: boolean;
  items: SelectItem[];
}

export type SelectItem = { kind: 'all' } | ColumnItem | EmbedItem;

function readItem(reader: Reader): SelectItem {
  if (reader.take('*')) return { kind: 'all' };
  if (reader.sees('...')) throw unsupported('spreading an embedded row');
  let field = readField(reader);
  let alias: string | undefined;
  // The cast sign is ruled out first, or price::text would be read as an alias.
  if (!field.path.length && !reader.sees('::') && reader.take(':')) {
    alias = field.name;
    field = readField(reader);
  }
  const hints: string[] = [];
  // In posts!author_id!inner(id), author_id is the hint, while inner only sets isInner.
  while (reader.take('!')) hints.push(reader.name());
  if (!field.path.length && reader.take('(')) {
    return {
      kind: 'embed',
      name: field.name,
      alias,
      hint: hints.find((hint) => hint !== 'inner' && hint !== 'left'),
      isInner: hints.includes('inner'),
      items: reader.list(')', () => readItem(reader)),
    };
  }
  if (hints.length) reader.fail('expected "("');
  return { kind: 'column', field, alias, cast: reader.take('::') ? reader.name() : undefined };
}

/** Every level can multiply the rows by a thousand, and the database never gives memory back. */
const deepestEmbed = 3;

/**
 * a(b(id)) has depth 2. The 0 covers lists without items, for which Math.max alone gives
 * -Infinity.
 */
const depthOf = (items: SelectItem[]): number =>
  Math.max(0, ...items.map((item) => (item.kind === 'embed' ? 1 + depthOf(item.items) : 0)));

export function parseSelect(text: string): SelectItem[] {
  const reader = new Reader(text, 'select parameter');
  if (reader.isDone) return [];
  const items = [readItem(reader)];
  while (reader.take(',')) items.push(readItem(reader));
  reader.end();
  if (depthOf(items) > deepestEmbed)
    throw unsupported(`embedding more than ${deepestEmbed} levels deep`);
  return items;
}
