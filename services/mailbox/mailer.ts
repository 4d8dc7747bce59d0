import { createTransport } from 'nodemailer';

export interface OutgoingMail {
  to: string;
  subject: string;
  text: string;
  html: string;
  /** The address of the account that it is about, where that isn't `to`. */
  account?: string;
}

export interface Mailer {
  /** Throws when no mail could leave just now. */
  check(): Promise<void>;
  /** Settles once the mail is accepted. */
  send(mail: OutgoingMail): Promise<void>;
}

/** `url` as in smtps://name:password@mail.example.org. */
export function createSmtpMailer(url: string, from: string): Mailer {
  const transport = createTransport({
    url,
    connectionTimeout: 10_000,
    greetingTimeout: 10_000,
    socketTimeout: 30_000,
  });
  return {
    check: async () => void (await transport.verify()),
    // As an object, so that the address is never read as a list of them.
    send: async ({ to, subject, text, html }) =>
      void (await transport.sendMail({ from, to: { name: '', address: to }, subject, text, html })),
  };
}

/** Logs only the reason: the mail itself may hold a link or a PIN, which must not get into a log. */
export const logMailFailure = (error: unknown) =>
  console.error(`A mail could not be sent: ${(error as Error).message}`);
