import { randomUuid } from '../ids';

/** The database notes this id with each change of a row, so that `useLiveChanges` can skip the page's own. */
export const pageId = randomUuid();

/** The header that carries `pageId`. Every host of the database lets this one through. */
export const PAGE_HEADER = 'x-client-info';
