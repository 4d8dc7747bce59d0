import type { Row } from './operation';
import { UNCOMPARED_COLUMNS } from './tables';

/** Whether a server row already has every value of a change. */
export function holdsAlready(serverRow: Row, change: Row): boolean {
  return Object.entries(change).every(
    ([column, value]) => UNCOMPARED_COLUMNS.has(column) || isSame(serverRow[column], value),
  );
}

export function isSame(stored: unknown, sent: unknown): boolean {
  if (stored === sent || sent === undefined) return true;
  if (isObject(stored) && isObject(sent)) return haveSameEntries(stored, sent);
  if (stored === null || sent === null || isObject(stored) || isObject(sent)) return false;
  return String(stored) === String(sent) || isSameNumber(stored, sent) || isSameTime(stored, sent);
}

/** The database reorders the keys of JSON values. */
function haveSameEntries(stored: object, sent: object): boolean {
  const [one, other] = [stored, JSON.parse(JSON.stringify(sent))] as [Row, Row];
  const keys = Object.keys(one);
  return (
    keys.length === Object.keys(other).length &&
    keys.every((key) => key in other && isSame(one[key], other[key]))
  );
}

/**
 * Merges the user's list with the stored one, which another device has changed; both began as `before`. From
 * [1, 2] the user has made [1, 2, 3] and the other device [2, 4]: the result is [2, 3, 4].
 */
export function mergeLists(stored: unknown[], before: unknown[], value: unknown[]): unknown[] {
  const has = (list: unknown[], item: unknown) => list.some((one) => isSame(one, item));
  return [
    ...value.filter((item) => has(stored, item) || !has(before, item)),
    ...stored.filter((item) => !has(before, item) && !has(value, item)),
  ];
}

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** A numeric column returns 1.5 for the text "1.50". Two texts are never compared as numbers: "0101" isn't "101". */
const isSameNumber = (stored: unknown, sent: unknown) =>
  (typeof stored === 'number' || typeof sent === 'number') &&
  stored !== '' &&
  sent !== '' &&
  Number(stored) === Number(sent);

const TIMESTAMP = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d(:?\d\d)?)?$/;

const isSameTime = (stored: unknown, sent: unknown) =>
  [stored, sent].every((value) => TIMESTAMP.test(String(value))) &&
  Date.parse(String(stored)) === Date.parse(String(sent));
