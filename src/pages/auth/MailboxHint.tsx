import { useEffect, useState } from 'react';
import { config } from '@/core/config';
import { databaseUrl } from '@/core/data/database';
import { useTranslation } from '@/core/texts';

const addressOf = (path: string) => new URL(path, databaseUrl).href;

/** Only the embedded services say so, and only while they have no mail server. */
async function keepsMail(): Promise<boolean> {
  const answer = await fetch(addressOf('/auth/v1/settings'), {
    headers: { apikey: config.publicKey },
  });
  return (await answer.json()).mailbox === true;
}

/** Tells somebody who waits for a mail that it never left the machine, and where it is. */
export function MailboxHint() {
  const { t } = useTranslation();
  const [isKept, setIsKept] = useState(false);
  useEffect(() => void keepsMail().then(setIsKept, () => {}), []);
  if (!isKept) return null;
  return (
    <p className="animate-fade-in rounded-xl bg-surface-container px-4 py-3 text-sm">
      {t('auth.mailboxHint')}{' '}
      <a
        href={addressOf('/mailbox')}
        target="_blank"
        rel="noreferrer"
        className="font-semibold text-primary underline"
      >
        /mailbox
      </a>
    </p>
  );
}
