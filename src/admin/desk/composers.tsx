/*
 * Provides the two reply forms of the support desk, a single line for chats and a larger field
 * with quick replies and an email switch for tickets. Neither stores the text: drafts live in
 * `replies` under the conversation's id, and sending goes through `sendStaffReply`, which reads
 * the draft from there. Both put the focus back in the field before they send, so that the next
 * reply can be typed at once.
 */
import { type PointerEvent, type RefObject, Suspense, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { appendQuickReply, QuickReplies } from '@/modules/support';
import { IconButton } from '@/ui/IconButton';
import { PillButton } from '@/ui/PillButton';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { Toggle } from '@/ui/Toggle';
import type { InboxRow } from '../rules/inbox';
import type { Replies } from './useReplies';

const LONGEST_REPLY = 3000;

/**
 * `field` belongs to the caller, which uses it to move the focus here after a claim.
 */
interface ComposerProps<Field> {
  chat: InboxRow;
  replies: Replies;
  field: RefObject<Field | null>;
}

export function ChatComposer({ chat, replies, field }: ComposerProps<HTMLInputElement>) {
  const { t } = useTranslation();
  const draft = replies.drafts[chat.id] ?? '';
  // Enter gets here too, even with a blank draft, which `sendStaffReply` ignores. The `false`
  // means that a chat reply isn't mailed.
  function send() {
    field.current?.focus();
    replies.sendStaffReply(chat, false);
  }
  return (
    <form
      className="flex items-center gap-2"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page again.
        event.preventDefault();
        send();
      }}
    >
      <TextInput
        aria-label={t('admin.support.writeMessage')}
        placeholder={t('admin.support.writeMessage')}
        autoComplete="off"
        enterKeyHint="send"
        ref={field}
        value={draft}
        onChange={(event) => replies.setDraft(chat.id, event.target.value)}
      />
      <IconButton
        icon="send"
        variant="filled"
        label={t('common.send')}
        disabled={!draft.trim() || replies.isSending}
        onPress={send}
      />
    </form>
  );
}

/** The second half of a double press meets a disabled button, which would take the focus out of the field. */
function keepFocusInField(event: PointerEvent) {
  // `closest` is needed because the press may land on an icon or text inside the button. Presses
  // on anything else keep their normal effect.
  if ((event.target as Element).closest('[aria-disabled=true]')) event.preventDefault();
}

export function TicketComposer({
  chat,
  replies,
  field,
  isFirstReply,
}: ComposerProps<HTMLTextAreaElement> & { isFirstReply: boolean }) {
  const { t } = useTranslation();
  // Unless switched by hand, only a staff member's first reply goes out by mail.
  const [choice, choose] = useState<boolean>();
  // `??` and not `||`, so that switching the mail off by hand holds: a choice of false stays false
  // even on a first reply, while undefined follows `isFirstReply`.
  const byEmail = choice ?? isFirstReply;
  const draft = replies.drafts[chat.id] ?? '';

  function send() {
    // The button is about to be disabled, which would leave the focus nowhere.
    field.current?.focus();
    // The callback runs once the reply is stored and before any mailing. It can clear the choice
    // without affecting this mail, because `byEmail` was passed by value. If sending fails it
    // isn't called, and the choice stays for the next try.
    replies.sendStaffReply(chat, byEmail, () => choose(undefined));
  }

  return (
    <div className="space-y-2" onPointerDownCapture={keepFocusInField}>
      <Suspense>
        <QuickReplies
          draft={draft}
          onUse={(text) => replies.setDraft(chat.id, appendQuickReply(draft, text))}
        />
      </Suspense>
      <TextArea
        ref={field}
        aria-label={t('admin.support.writeReply')}
        placeholder={t('admin.support.writeReply')}
        maxLength={LONGEST_REPLY}
        className="max-h-40!"
        value={draft}
        onChange={(event) => replies.setDraft(chat.id, event.target.value)}
      />
      <div className="flex items-center gap-2">
        <Toggle ariaLabel={t('adminPage.desk.byEmail')} checked={byEmail} onChange={choose} />
        <span className="flex-1 text-sm text-on-surface-variant">
          {t(byEmail ? 'admin.support.sendEmail' : 'admin.support.appOnly')}
        </span>
        <PillButton
          tone="filled"
          icon={byEmail ? 'mail' : 'send'}
          isBusy={replies.isSending}
          disabled={!draft.trim()}
          onClick={send}
        >
          {t(replies.isSending ? 'admin.support.processing' : 'admin.support.replyBtn')}
        </PillButton>
      </div>
    </div>
  );
}
