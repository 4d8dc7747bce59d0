import { mergeLists } from '../offline/sameValues';

/** One value of the document, at any depth; without `value` it is removed. */
export interface Change {
  path: string[];
  value?: unknown;
  /** A list as the user saw it: what other devices have added or removed since stays so. */
  before?: unknown[];
}

type Values = Record<string, unknown>;

const isGroup = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/**
 * What a partial document changes. Callers pass a nested group whole, so only its differing entries
 * count: the rest may have been changed on another device.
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

/** The database does the same with the column `changes`. */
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

/** Both in their order, without the changes that a later one overwrites. One of a list builds on it. */
export const followedBy = (earlier: Change[], later: Change[]) => [
  ...earlier.filter(
    (old) =>
      !later.some(({ path, before }) => !before && path.every((key, at) => key === old.path[at])),
  ),
  ...later,
];

export const without = (changes: Change[], gone: Change[]) =>
  changes.filter((change) => !gone.some((other) => isSame(change, other)));
