import { useState } from 'react';
import { translate } from '@/core/texts';
import { putBack, useSendMessage } from '@/modules/support';
import { mailReply } from '../data/desk';
import { addressOf, type InboxRow } from '../rules/inbox';
import { showStaffError, showSuccess, useWrite } from '../shared/feedback';

/** Says how it went, and never throws: the reply itself is in the conversation already. */
export async function sendByEmail(ticket: InboxRow, text: string) {
  const address = addressOf(ticket);
  if (!address) return;
  try {
    await mailReply(ticket, text);
    showSuccess(`${translate('admin.support.emailSent')} ${address}`, 'mail');
  } catch (error) {
    console.error('Email error:', error);
    showStaffError(translate('admin.support.emailError'));
  }
}

/** A draft for each conversation, so that words meant for one person never go to another. */
export function useReplies() {
  const [drafts, setDrafts] = useState<Partial<Record<string, string>>>({});
  const message = useSendMessage();
  const [write, isSending] = useWrite('Error sending reply:', () =>
    translate('admin.support.sendError'),
  );
  const setDraft = (chatId: string, text: string) =>
    setDrafts((now) => ({ ...now, [chatId]: text }));

  function sendStaffReply(chat: InboxRow, byEmail: boolean, onSent?: () => void) {
    const text = drafts[chat.id]?.trim();
    if (!text) return;
    write(async () => {
      // At once, because what is typed from now on belongs to the next reply.
      setDraft(chat.id, '');
      await message.mutateAsync({ chatId: chat.id, text }).catch((error) => {
        setDrafts((now) => ({ ...now, [chat.id]: putBack(text, now[chat.id] ?? '') }));
        throw error;
      });
      onSent?.();
      if (byEmail) await sendByEmail(chat, text);
    });
  }

  return { drafts, setDraft, sendStaffReply, isSending };
}

export type Replies = ReturnType<typeof useReplies>;
