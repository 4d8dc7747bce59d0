import type { Row } from '@/core/data/database.types';
import { finderOf } from '@/core/formats';
import type { Translate } from '@/core/texts';

/** A live chat or a ticket. */
export type Conversation = Row<'support_chats'>;
export type ConversationKind = 'chat' | 'ticket';

export const MAX_OPEN = 3;
const IDLE_MS = 48 * 60 * 60_000;

export const TICKET_CATEGORIES = [
  { value: 'General', label: 'support.categories.general' },
  { value: 'Bug', label: 'support.categories.bug' },
  { value: 'Facturacion', label: 'support.categories.billing' },
  { value: 'Sugerencia', label: 'support.categories.suggestion' },
] as const;

export function categoryName(t: Translate, category: string): string {
  const known = TICKET_CATEGORIES.find(({ value }) => value === category);
  return known ? t(known.label) : category;
}

export const kindOf = ({ type }: Pick<Conversation, 'type'>): ConversationKind =>
  type === 'ticket' ? 'ticket' : 'chat';

/** Open, but without activity for so long that its holder's next visit closes it. */
export const isIdle = (chat: Pick<Conversation, 'status' | 'updated_at'>, now: number) =>
  chat.status !== 'closed' && now - Date.parse(chat.updated_at) > IDLE_MS;

export function searchTickets<Ticket extends Pick<Conversation, 'id' | 'subject'>>(
  tickets: Ticket[],
  query: string,
) {
  const isFound = finderOf(query);
  return tickets.filter(({ id, subject }) => isFound(id, subject));
}

/** The database names its two limits only in the words of its message. */
const says = (error: unknown, words: string) =>
  error instanceof Error && error.message.includes(words);

export const OPEN_LIMIT_WORDS = '3 chats abiertos';
export const isOpenLimit = (error: unknown) => says(error, OPEN_LIMIT_WORDS);
export const isRateLimit = (error: unknown) => says(error, 'rápido');
