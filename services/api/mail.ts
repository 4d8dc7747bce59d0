import { Refusal } from '../http/refusal.ts';
import type { Block, Language } from '../mailbox/layout.ts';
import { logMailFailure, type Mailer } from '../mailbox/mailer.ts';
import type { ApiContext } from './call.ts';
import { texts } from './texts.ts';

/** For `catch` after a mailer's call. */
export const refuseMail = (message: string) => (error: unknown) => {
  logMailFailure(error);
  throw new Refusal(503, 'mail_failed', message);
};

export function needMailer({ mailer }: ApiContext, language: Language): Mailer {
  if (mailer) return mailer;
  throw new Refusal(503, 'no_mail', texts[language].noMail);
}

/** Asked before PINs are drawn, which can be done only once in a while. */
export async function needWorkingMailer(context: ApiContext, language: Language): Promise<Mailer> {
  const mailer = needMailer(context, language);
  await mailer.check().catch(refuseMail(texts[language].mailFailed));
  return mailer;
}

/** No link where the site's address isn't known. The page speaks the mail's language on a new device. */
export const linkTo = (
  { siteUrl }: ApiContext,
  path: string,
  label: string,
  language: Language,
): Block[] =>
  siteUrl ? [{ link: `${siteUrl.replace(/\/+$/, '')}${path}#language=${language}`, label }] : [];
