import { useEffect, useState } from 'react';
import { findMailbox } from '@/core/notices/mailbox';
import { useTranslation } from '@/core/texts';

/** Tells somebody who waits for a mail that it never left the machine, and where it is. */
export function MailboxHint() {
  const { t } = useTranslation();
  const [mailbox, setMailbox] = useState<string>();
  useEffect(() => void findMailbox().then(setMailbox), []);
  if (!mailbox) return null;
  return (
    <p className="animate-fade-in rounded-xl bg-surface-container px-4 py-3 text-sm">
      {t('common.mailboxHint')}{' '}
      <a
        href={mailbox}
        target="_blank"
        rel="noreferrer"
        className="font-semibold text-primary underline"
      >
        /mailbox
      </a>
    </p>
  );
}
