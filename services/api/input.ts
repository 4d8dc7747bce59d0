/*
 * Checks request values of unknown type and returns them typed, or throws a refusal with status
 * 400. The functions keep no state. Texts and addresses come back trimmed, UUIDs and objects as
 * they were given.
 */
import { Refusal } from '../http/refusal.ts';

export const badInput = (message: string) => new Refusal(400, 'bad_input', message);

/** PostgreSQL stores neither NUL nor half a surrogate pair. */
const unstorable = /[\0\p{Surrogate}]/u;

/** Trimmed; empty when it is missing. */
export function optionalText(value: unknown, name: string, longest: number): string {
  if (value === undefined || value === null) return '';
  // A whole emoji passes, because the pattern's u flag reads its surrogate pair as one character.
  if (typeof value !== 'string' || unstorable.test(value)) throw badInput(`${name} must be a text`);
  const text = value.trim();
  if (text.length > longest) throw badInput(`${name} may have ${longest} characters at most`);
  return text;
}

/**
 * A text of spaces alone counts as missing, since trimming leaves it empty.
 */
export function requiredText(value: unknown, name: string, longest: number): string {
  const text = optionalText(value, name, longest);
  if (!text) throw badInput(`${name} is missing`);
  return text;
}

export function integerIn(value: unknown, name: string, least: number, most: number): number {
  // Text is converted, so "12" gives 12. Blank text stays a string and is refused below; Number
  // would have turned it into 0.
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  if (typeof number === 'number' && Number.isInteger(number) && number >= least && number <= most) {
    return number;
  }
  throw badInput(`${name} must be a whole number from ${least} to ${most}`);
}

export function objectOf(value: unknown, name: string): Record<string, unknown> {
  // For null and arrays typeof says "object" too, hence the two extra checks.
  if (value && typeof value === 'object' && !Array.isArray(value)) {
    return value as Record<string, unknown>;
  }
  throw badInput(`${name} must be an object`);
}

export function uuidOf(value: unknown, name: string): string {
  if (typeof value === 'string' && /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i.test(value)) {
    return value;
  }
  throw badInput(`${name} must be a UUID`);
}

/**
 * Without spaces, commas, semicolons and angle brackets, neither a list of addresses nor a display
 * name gets through.
 */
const oneAddress = /^[^\s\p{C}@<>,;:"()[\]\\]+@[^\s\p{C}@<>,;:"()[\]\\]+$/u;

export function emailOf(value: unknown, complaint: string): string {
  const address = typeof value === 'string' ? value.trim() : '';
  if (address.length <= 254 && oneAddress.test(address)) return address;
  throw badInput(complaint);
}
