export const UNUSABLE_DATA = 'UNUSABLE_DATA';

/** For what whoever starts the server can mend: they see its text alone. */
export const unusableData = (message: string) =>
  Object.assign(new Error(message), { code: UNUSABLE_DATA });

/** With PostgreSQL's own code for it. The request is answered with 503, and may succeed later. */
export const unavailable = (message: string, cause?: unknown) =>
  Object.assign(new Error(message, { cause }), { code: '57P03' });
