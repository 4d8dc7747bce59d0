import type { Database } from '../types.ts';
import { logMailFailure, type Mailer, type OutgoingMail } from './mailer.ts';
import { putMail } from './mails.ts';

export interface Outbox {
  /** Starts to send the waiting mails, and returns at once. */
  flush(): void;
  close(): Promise<void>;
}

const retryMs = 30_000;

/** Stands in for a mail server: the mails stay in the mailbox. */
export const createMailboxMailer = (database: Database): Mailer => ({
  check: async () => {},
  send: (mail) => database.asPlatform((sql) => putMail(sql, mail)),
});

/** The server refused this very mail, for good: the next one may still pass. */
function isRejected(error: unknown): boolean {
  const { command, responseCode = 0 } = error as { command?: string; responseCode?: number };
  return responseCode >= 500 && (command === 'RCPT TO' || command === 'DATA');
}

/**
 * Mails about signing in are written inside a transaction, which must not wait for a mail server.
 * They leave the mailbox afterwards, and are tried again for an hour, across restarts too.
 */
export function createOutbox(database: Database, mailer: Mailer): Outbox {
  let last = Promise.resolve();
  let isDue = false;
  let isClosed = false;

  async function sendWaiting(): Promise<void> {
    isDue = false;
    if (isClosed) return;
    const mails = await database.asPlatform(async (sql) => {
      // What couldn't be sent names people whose accounts may be gone.
      await sql(
        `delete from mailbox.mails where not is_kept and sent_at <= now() - interval '1 hour'`,
      );
      return sql<OutgoingMail & { id: number }>(
        'select id, "to", subject, text, html from mailbox.mails where not is_kept order by id',
      );
    });
    for (const { id, ...mail } of mails) {
      if (isClosed) return;
      try {
        await mailer.send(mail);
      } catch (error) {
        logMailFailure(error);
        if (!isRejected(error)) continue;
      }
      await database.asPlatform((sql) => sql('delete from mailbox.mails where id = $1', [id]));
    }
  }

  function flush(): void {
    if (isDue) return;
    isDue = true;
    last = last.then(sendWaiting).catch(logMailFailure);
  }

  const timer = setInterval(flush, retryMs).unref();
  return {
    flush,
    close() {
      isClosed = true;
      clearInterval(timer);
      return last;
    },
  };
}
