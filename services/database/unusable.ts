export const UNUSABLE_DATA = 'UNUSABLE_DATA';

/** For what whoever starts the server can mend: they see its text alone. */
export const unusableData = (message: string) =>
  Object.assign(new Error(message), { code: UNUSABLE_DATA });
