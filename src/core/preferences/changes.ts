import { mergeLists } from '../offline/sameValues';

/** A change to one value of the preferences, at any depth. Without `value` the value is removed. */
export interface Change {
  path: string[];
  value?: unknown;
  /** For a list: as the user saw it. What other devices have added or removed since then is kept. */
  before?: unknown[];
}

type Values = Record<string, unknown>;

const isGroup = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/**
 * What a partial document changes. Callers pass a nested object whole, but only its entries that differ are
 * changes: another device may have changed the others.
 */
export const changesOf = (document: object, part: object): Change[] =>
  Object.entries(part).flatMap(([key, value]) =>
    changesAt([key], (document as Values)[key], value),
  );

function changesAt(path: string[], before: unknown, value: unknown): Change[] {
  if (Array.isArray(before) && Array.isArray(value)) return [{ path, value, before }];
  if (!isGroup(value)) return [{ path, value }];
  if (!isGroup(before) && Object.keys(value).length === 0) return [{ path, value }];
  const old = isGroup(before) ? before : {};
  return Object.keys({ ...old, ...value })
    .filter((key) => !isSame(old[key], value[key]))
    .flatMap((key) => changesAt([...path, key], old[key], value[key]));
}

/** The document after the changes. The database does the same when they are written into `changes`. */
export const withChanges = <Document extends object>(document: Document, changes: Change[]) =>
  changes.reduce((now, change) => put(now, change.path, change) as Document, document);

const mergeList = (stored: unknown, { value, before }: Change) =>
  before && Array.isArray(stored) && Array.isArray(value)
    ? mergeLists(stored, before, value)
    : value;

function put(group: unknown, [key, ...rest]: string[], change: Change): unknown {
  if (key === undefined) return mergeList(group, change);
  const values = isGroup(group) ? { ...group } : {};
  values[key] = put(values[key], rest, change);
  if (values[key] === undefined) delete values[key];
  return values;
}

/**
 * Both in their order, but without earlier changes whose value a later one replaces. A later change to a list
 * replaces nothing: it is merged into the list that the earlier change leaves.
 */
export const followedBy = (earlier: Change[], later: Change[]) => [
  ...earlier.filter(
    (old) =>
      !later.some(({ path, before }) => !before && path.every((key, at) => key === old.path[at])),
  ),
  ...later,
];

export const without = (changes: Change[], gone: Change[]) =>
  changes.filter((change) => !gone.some((other) => isSame(change, other)));
