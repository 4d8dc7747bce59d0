import { randomUuid } from '../offline/operation';

/** Sent with every write, so that the page isn't told of its own ones. */
export const pageId = randomUuid();

export const PAGE_HEADER = 'x-client-info';
