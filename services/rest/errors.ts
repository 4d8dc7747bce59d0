import { isUnavailable } from '../http/refusal.ts';
import type { Claims } from '../types.ts';

/** An answer in the platform's own words and codes. */
export class RestError extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly detail: string | null = null,
    readonly hint: string | null = null,
  ) {
    super(message);
  }
}

export const unsupported = (what: string) =>
  new RestError(400, 'PGRST100', `Not supported here: ${what}`);

interface DatabaseError {
  code: string;
  message: string;
  detail?: string;
  hint?: string;
}

const isDatabaseError = (error: unknown): error is DatabaseError =>
  error instanceof Error && 'severity' in error && error.severity !== undefined;

/**
 * The first beginning that fits decides. What isn't named here isn't the caller's fault: a device keeps
 * a write that was answered with 5xx, and drops one that was answered with 4xx.
 */
const statusByCode: [RegExp, number][] = [
  [/^PT401/, 401],
  [/^(23503|23505)/, 409],
  [/^(42883|42P01)/, 404],
  [/^25006/, 405],
  [/^(0L|0P|28)/, 403],
  [/^42P17/, 500],
  // Not supported, more rows than one, values, constraints, names and rights, limits, and our own rules.
  [/^(0A|21|22|23|42|44|54|P0001)/, 400],
];

function statusOf(code: string, { role }: Claims): number {
  if (code === '42501') return role === 'anon' ? 401 : 403;
  if (isUnavailable({ code })) return 503;
  return statusByCode.find(([beginning]) => beginning.test(code))?.[1] ?? 500;
}

/** Errors that are neither the caller's nor the database's are passed on. */
export function answerError(error: unknown, claims: Claims): Response {
  if (!(error instanceof RestError) && !isDatabaseError(error)) throw error;
  const { code, message, detail = null, hint = null } = error;
  const status = error instanceof RestError ? error.status : statusOf(code, claims);
  return Response.json({ code, message, details: detail, hint }, { status });
}
