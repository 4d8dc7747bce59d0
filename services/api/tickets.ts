import { callerOf, type Limit } from '../auth/limits.ts';
import { readJson } from '../http/messages.ts';
import { Refusal } from '../http/refusal.ts';
import { greet, type Language, languageOf, layOut, withoutLinks } from '../mailbox/layout.ts';
import type { Mailer } from '../mailbox/mailer.ts';
import type { ApiContext, ApiHandler, OpenCall } from './call.ts';
import { badInput, emailOf, requiredText, uuidOf } from './input.ts';
import { linkTo, needMailer, needWorkingMailer, refuseMail } from './mail.ts';
import { texts } from './texts.ts';

interface Ticket {
  user_id: string | null;
  subject: string;
  contact_email: string | null;
  contact_name: string | null;
  language: string | null;
  holder: { email: string | null; full_name: string | null } | null;
}

interface DrawnPin {
  ticket_id: string;
  subject: string;
  contact_email: string;
  contact_name: string | null;
  language: string | null;
  pin: string;
}

function countTry(limit: Limit, who: string, language: Language) {
  if (limit.wait(who)) throw new Refusal(429, 'too_often', texts[language].tooOften);
  limit.take(who);
}

/** Only the message is the sender's: address, subject, name and language are the ticket's own. */
export const mailReply: ApiHandler = async ({ caller, context, request }) => {
  const body = await readJson(request);
  const id = uuidOf(body.ticketId, 'ticketId');
  const message = requiredText(body.message, 'message', 20_000);
  const asked = emailOf(body.toEmail, 'toEmail must be one e-mail address');
  const [ticket] = await caller.data.select<Ticket>('support_chats', {
    select: 'user_id,subject,contact_email,contact_name,language,holder:user_id(email,full_name)',
    id: `eq.${id}`,
  });
  if (!ticket) throw new Refusal(404, 'not_found', 'There is no such ticket');
  const { user_id, contact_email, contact_name, holder } = ticket;
  // With any address in a ticket of their own, staff could write to anybody in the name of the product.
  if (user_id === caller.id) throw new Refusal(403, 'own_ticket', 'This ticket is your own');
  const to = (contact_email || holder?.email)?.trim();
  if (!to || to.toLowerCase() !== asked.toLowerCase()) {
    throw badInput('toEmail is not the address of this ticket');
  }
  countTry(context.replies, caller.id, caller.language);

  const language = languageOf(ticket.language);
  const words = texts[language].reply;
  const mail = layOut(language, words.subject(withoutLinks(ticket.subject)), [
    greet(language, contact_name || holder?.full_name),
    words.reason,
    message,
    ...linkTo(
      context,
      holder ? `/support-chat/${id}` : '/support/guest-access',
      words.button,
      language,
    ),
    { note: words.ending(id) },
  ]);
  await needMailer(context, caller.language)
    .send({ to, ...mail, account: holder?.email ?? to })
    .catch(refuseMail(texts[caller.language].mailFailed));
  return { success: true };
};

async function mailNewPins(context: ApiContext, mailer: Mailer, asked: string): Promise<void> {
  const { asService } = context.platform;
  const drawn = await asService.call<DrawnPin[]>('draw_guest_pins', { p_contact_email: asked });
  const [newest] = drawn;
  if (!newest) return;
  const language = languageOf(newest.language);
  const words = texts[language].recovery;
  const mail = layOut(language, words.subject, [
    greet(language, newest.contact_name),
    words.reason,
    ...drawn.flatMap(({ subject, ticket_id, pin }) => [
      withoutLinks(subject),
      { code: `ID: ${ticket_id}\nPIN: ${pin}` },
    ]),
    ...linkTo(context, '/support/guest-access', words.button, language),
    { note: words.ending },
  ]);
  await mailer.send({ to: newest.contact_email, ...mail });
  // Stored only after the mail has left: otherwise nobody would know the new PINs.
  for (const { ticket_id, pin } of drawn) {
    await asService.call('store_guest_pin', { p_ticket_id: ticket_id, p_pin: pin });
  }
}

/** Answers before it looks for tickets, so that not even its speed tells who has some. */
export async function recoverGuestPins({ context, request }: OpenCall) {
  const language = languageOf(request.headers.get('accept-language')?.slice(0, 2));
  const { malformed } = texts[language].recovery;
  const asked = emailOf((await readJson(request)).contactEmail, malformed);
  countTry(context.recoveries, callerOf(request), language);

  const [mailer] = await Promise.all([
    needWorkingMailer(context, language),
    // Throws when the service key is refused, which could not be told after the answer.
    context.platform.asService.call('count_migrations'),
  ]);
  context.afterAnswer(() => mailNewPins(context, mailer, asked));
  return { success: true };
}
