export interface SupportMessage {
  id: string;
  /** Null for a guest, and for an author whose account is gone. */
  sender_id: string | null;
  /** Missing in what a guest is given. */
  is_staff?: boolean;
  message: string;
  created_at: string;
}

export const MAX_MESSAGE_LENGTH = 1500;

/** Begins a notice of the staff. The database refuses it from anybody else. */
export const SYSTEM_PREFIX = 'SYSTEM_MSG::';

export const isSystemLine = (text: string) => text.startsWith(SYSTEM_PREFIX);

/** What a list shows of the last line: never a notice. */
export const previewOf = (text: string | null) => (text && !isSystemLine(text) ? text : undefined);

/**
 * Each line once, oldest first. Lines are never edited or deleted, so reads and live changes can be
 * joined in any order without losing one.
 */
export function mergeMessages(
  known: readonly SupportMessage[] = [],
  arrived: readonly SupportMessage[] = [],
) {
  const byId = new Map(known.map((line) => [line.id, line]));
  for (const line of arrived) if (!byId.has(line.id)) byId.set(line.id, line);
  return [...byId.values()].sort((a, b) => Date.parse(a.created_at) - Date.parse(b.created_at));
}

/** What couldn't be sent comes back to the field, before what has been typed since. */
export const putBack = (unsent: string, typed: string) => (typed ? `${unsent} ${typed}` : unsent);

export const appendQuickReply = (draft: string, template: string) =>
  draft ? `${draft} ${template}` : template;

/** The first of a staff member's names that customers may be told: never an e-mail address. */
export const publicName = (...names: unknown[]) =>
  names
    .map((name) => (typeof name === 'string' ? name.trim() : ''))
    .find((name) => name && !name.includes('@'));
