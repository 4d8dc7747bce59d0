/*
 * Sorts support conversations into the queues of one staff member and picks the rows that the
 * inbox lists. A queue is not stored but derived from the status and the claim, so a change to
 * either moves the row at the next filtering.
 */
import { finderOf } from '@/core/formats';
import { type Conversation, type ConversationKind, kindOf } from '@/modules/support';

export interface InboxRow
  extends Omit<
    Conversation,
    | 'user_id'
    | 'rating'
    | 'rating_feedback'
    | 'unread_user_count'
    | 'last_message_preview'
    | 'created_at'
  > {
  /** The holder's account; null for a visitor's ticket. */
  users: { email: string | null; full_name: string | null } | null;
}

export const QUEUES = ['unassigned', 'mine', 'closed'] as const;
export type Queue = (typeof QUEUES)[number];

/** Undefined for a conversation that a colleague has claimed. */
export function queueOf({ status, claimed_by }: InboxRow, staffId: string): Queue | undefined {
  // Closed comes first, so a closed conversation stays there whoever claimed it.
  if (status === 'closed') return 'closed';
  if (!claimed_by) return 'unassigned';
  return claimed_by === staffId ? 'mine' : undefined;
}

export interface InboxView {
  kind: ConversationKind;
  queue: Queue;
  /** Empty for all, like `language`. */
  category: string;
  language: string;
  /** Any text here overrides the rest. */
  search: string;
}

export function filterInbox(rows: readonly InboxRow[], view: InboxView, staffId: string) {
  const { kind, queue, category, language } = view;
  // A search runs over all rows, so it also finds a colleague's conversations, which match no
  // queue.
  if (view.search) {
    const isFound = finderOf(view.search);
    return rows.filter(({ id, subject, users, contact_email }) =>
      isFound(id, subject, users?.email, contact_email),
    );
  }
  // The category is ignored for chats, and a row without a language counts as 'es'.
  return rows.filter(
    (row) =>
      kindOf(row) === kind &&
      queueOf(row, staffId) === queue &&
      (!category || kind === 'chat' || row.category === category) &&
      (!language || (row.language || 'es') === language),
  );
}

export const addressOf = (row: InboxRow) => row.contact_email || row.users?.email;
export const nameOf = (row: InboxRow) => row.contact_name || row.users?.full_name;
