/** A request that is answered with an error; each service puts it into the platform's own form. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly extra: Record<string, unknown> = {},
  ) {
    super(message);
  }
}

/** How the database says that a session has ended, or still owes its code. */
export const isSessionRefusal = (error: unknown): error is Error & { code: string } =>
  (error as { code?: unknown } | null)?.code === 'PT401';

/** What PostgreSQL can't hold: NUL characters, half a surrogate pair, nesting without end. */
export const isBadValue = (error: unknown) =>
  /^(22|54)...$/.test(String((error as { code?: unknown }).code));

/** The database is closed to everybody for now, or the disk is full. One statement's lack of memory isn't meant. */
export const isUnavailable = (error: unknown) =>
  /^(08...|53(?!200)...|57P..|ENOSPC)$/.test(String((error as { code?: unknown }).code));

export type ErrorForm = (refusal: Refusal) => Record<string, unknown>;

export const errorForms = {
  auth: ({ status, code, message, extra }) => ({
    code: status,
    error_code: code,
    msg: message,
    ...extra,
  }),
  rest: ({ code, message }) => ({ code, message, details: null, hint: null }),
  storage: ({ status, code, message }) => ({ statusCode: String(status), error: code, message }),
  api: ({ message, extra }) => ({ error: message, ...extra }),
} satisfies Record<string, ErrorForm>;

/** Nothing of an unexpected failure leaves the machine; the console has it in full. */
export function toRefusal(error: unknown): Refusal {
  if (error instanceof Refusal) return error;
  if (isSessionRefusal(error)) return new Refusal(401, error.code, error.message);
  if (error instanceof RangeError && error.message.includes('call stack')) {
    return new Refusal(400, 'bad_json', 'The request is nested too deeply');
  }
  if (isUnavailable(error)) {
    console.error((error as Error).message);
    return new Refusal(503, 'unavailable', 'The database is not available, please try again later');
  }
  console.error(error);
  return new Refusal(500, 'unexpected_failure', 'Unexpected failure, please try again later');
}
