/*
 * Lets a visitor without an account create, open, read and answer a ticket, with an id and a PIN
 * in place of a sign-in. The database calls for reading and writing pass both each time. Session
 * storage holds two separate things: the key of the ticket in use, and that of a newly created one
 * until its dialog is left. PIN recovery takes another way, a plain HTTP request by email address.
 */
import { config } from '@/core/config';
import { must } from '@/core/data';
import { db } from '@/core/data/database';
import { randomUuid } from '@/core/ids';
import { storedLanguage, translate } from '@/core/texts';
import type { Conversation } from '../rules/conversations';
import { generateGuestPin } from '../rules/guestPin';
import type { SupportMessage } from '../rules/messages';
import type { NewTicket } from './conversationList';
import { deadline, useAttempt } from './requests';

/** What opens a ticket without an account. */
export interface GuestKey {
  id: string;
  pin: string;
}

export interface GuestRefusal {
  ok: false;
  locked?: boolean;
  error?: string;
}

export type GuestTicket = Pick<
  Conversation,
  'subject' | 'status' | 'category' | 'description' | 'claimed_by'
>;

/**
 * A refusal is an ordinary answer, told apart by `ok`; a call that fails throws instead. Callers
 * need to handle both.
 */
export type GuestTicketData =
  GuestRefusal | { ok: true; ticket: GuestTicket; messages: SupportMessage[] };

export type GuestSendResult = GuestRefusal | { ok: true; message: SupportMessage };

const ID_KEY = 'guest_ticket_id';
const PIN_KEY = 'guest_ticket_pin';

export function keepGuestKey({ id, pin }: GuestKey) {
  sessionStorage.setItem(ID_KEY, id);
  sessionStorage.setItem(PIN_KEY, pin);
}

const NEW_KEY = 'guest_ticket_new';

/** Until the visitor says that the PIN has been read: a second Back may leave the page that shows it. */
export const keepNewTicket = (key: GuestKey) =>
  sessionStorage.setItem(NEW_KEY, JSON.stringify(key));

export function newTicket(): GuestKey | undefined {
  const kept = sessionStorage.getItem(NEW_KEY);
  return kept ? JSON.parse(kept) : undefined;
}

export const forgetNewTicket = () => sessionStorage.removeItem(NEW_KEY);

export const keptGuestPin = () => sessionStorage.getItem(PIN_KEY);

/**
 * Leaves the key under NEW_KEY alone, which `forgetNewTicket` removes.
 */
export function forgetGuestKey() {
  sessionStorage.removeItem(ID_KEY);
  sessionStorage.removeItem(PIN_KEY);
}

export function useCreateGuestTicket() {
  // Id and PIN are made together and kept through a failure: the same form sent again presents the
  // same pair, while a changed field gets a new one.
  const attempt = useAttempt<GuestKey>(() => ({ id: randomUuid(), pin: generateGuestPin() }));
  return (ticket: NewTicket) =>
    attempt(ticket, async (key) => {
      const call = db.rpc('create_guest_ticket', {
        p_ticket_id: key.id,
        p_guest_pin: key.pin,
        p_subject: ticket.subject,
        p_category: ticket.category,
        p_contact_email: ticket.contact_email,
        p_contact_name: ticket.contact_name,
        p_description: ticket.description,
        p_language: storedLanguage(),
      });
      // A call can go through and still return a falsy value. Throwing then keeps the caller from
      // getting a key to show.
      if (!(await must(call.abortSignal(deadline())))) throw new Error('The PIN was refused');
      return key;
    });
}

export async function readGuestTicket({ id, pin }: GuestKey) {
  const call = db.rpc('get_guest_ticket_data', { p_ticket_id: id, p_pin: pin });
  return (await must(call.abortSignal(deadline()))) as unknown as GuestTicketData;
}

/**
 * `lineId` has to stay the same when a text is sent again, which the caller's `useAttempt` sees
 * to.
 */
export async function writeGuestLine({ id, pin }: GuestKey, lineId: string, text: string) {
  const line = { p_ticket_id: id, p_pin: pin, p_message: text, p_message_id: lineId };
  const call = db.rpc('send_guest_message', line);
  return (await must(call.abortSignal(deadline()))) as unknown as GuestSendResult;
}

/** Has new PINs mailed to the address. It goes without a token, which the REST clients would add. */
export async function recoverGuestPins(contactEmail: string) {
  // Without a configured origin the request goes to the page's own.
  const response = await fetch(`${config.apiOrigin || location.origin}/api/tickets/recover-all`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', 'Accept-Language': storedLanguage() },
    body: JSON.stringify({ contactEmail }),
  });
  // A host without the API, or a Wi-Fi sign-in, answers every address with a page and 200.
  if (response.ok && !response.headers.get('content-type')?.includes('text/html')) return;
  // A page instead of JSON fails to parse and gives null, so the general text is used with the
  // status: a sign-in page sent with 200 ends as an error with code 200.
  const body: { error?: string } | null = await response.json().catch(() => null);
  const code = response.status;
  throw new Error(body?.error || translate('support.guestAccess.errorGeneric', { code }));
}
