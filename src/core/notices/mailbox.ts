import { config } from '../config';
import { databaseUrl } from '../data/database';
import { fetchText } from '../texts';
import { within } from '../within';
import { withReason } from './failure';
import { showToast, type ToastDetail } from './toast';

const PATIENCE_MS = 3000;
const READING_MS = 8000;

const addressOf = (path: string) => new URL(path, databaseUrl).href;

/**
 * The address of the page that shows mails while the embedded services have no mail server to send them;
 * undefined when mails are really sent.
 */
export async function findMailbox(): Promise<string | undefined> {
  const request = fetch(addressOf('/auth/v1/settings'), { headers: { apikey: config.publicKey } });
  const settings = await within(
    PATIENCE_MS,
    request.then((answer) => answer.json()),
  );
  return settings?.mailbox === true ? addressOf('/mailbox') : undefined;
}

/** A sentence about a sent mail. If the mail only waits in `/mailbox`, that is added. */
export const withMailbox = async (sentence: string) =>
  (await findMailbox())
    ? withReason(sentence, `${await fetchText('common.mailboxHint')} /mailbox`)
    : sentence;

export const showMailSent = async (toast: ToastDetail) =>
  showToast({ ...toast, message: await withMailbox(toast.message), duration: READING_MS });
