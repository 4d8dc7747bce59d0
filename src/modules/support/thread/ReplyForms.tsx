/*
 * Holds the two forms for writing in a conversation, a single-line one for chats and a multi-line
 * one for tickets, on top of one shared hook. The hook reads the draft from the store in `drafts`,
 * checks it on submit, empties the field and passes the trimmed text to `onSend`. If that resolves
 * to false, the text goes back into the draft. The forms differ in their field, their pause
 * between messages and what surrounds the field.
 */
import { type ChangeEvent, type FormEvent, useEffect, useRef, useState } from 'react';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { TextArea } from '@/ui/TextArea';
import { useRunOnce } from '@/ui/useRunOnce';
import { appendQuickReply, MAX_MESSAGE_LENGTH, putBack } from '../rules/messages';
import { changeDraft, useUnsentText } from './drafts';
import { QuickReplies } from './QuickReplies';

/** Resolves to whether the line was stored; if not, it has said why. */
type Send = (text: string) => Promise<boolean>;

/** Between two messages of a customer, so that they stay below the database's rate limit. */
const PAUSE_MS = 500;

interface ReplyFormProps {
  /** The conversation. */
  id: string;
  onSend: Send;
}

/** The form alone reads the draft, so that a typed letter doesn't render the thread. */
function useReply<Field extends HTMLElement>({ id, onSend }: ReplyFormProps, pauseMs: number) {
  const { t } = useTranslation();
  const ref = useRef<Field>(null);
  const draft = useUnsentText(id);
  // Replaces the whole draft, whatever it holds by now. For a change that must respect newer
  // typing, call `changeDraft` with a function that uses its argument.
  const setDraft = (text: string) => changeDraft(id, () => text);
  const [isSending, setSending] = useState(false);
  const { run, isRunning } = useRunOnce();
  // Checks and sending use the trimmed text, while the field shows the draft as typed. A draft of
  // three spaces therefore counts as empty and can't be sent.
  const text = draft.trim();

  // The browser asks before the page is closed or reloaded, but only while a line is on its way.
  // The cleanup removes the listener when sending ends or the form unmounts.
  useEffect(() => {
    if (!isSending) return undefined;
    const askBeforeLeaving = (event: BeforeUnloadEvent) => event.preventDefault();
    addEventListener('beforeunload', askBeforeLeaving);
    return () => removeEventListener('beforeunload', askBeforeLeaving);
  }, [isSending]);

  function submit(event: FormEvent) {
    event.preventDefault();
    if (!text) return;
    // Needed although the fields have a `maxLength`: the ticket form of a signed-in user admits
    // twice this length, and a draft can also be set by code, which `maxLength` doesn't limit. The
    // draft stays as it is, so it can be shortened.
    if (text.length > MAX_MESSAGE_LENGTH) {
      showError(t('support.guestChat.msgTooLong'), { icon: 'warning' });
      return;
    }
    // The button is about to be disabled, which would leave the focus nowhere.
    ref.current?.focus();
    void run(async () => {
      setSending(true);
      // At once, because what is typed from now on belongs to the next line.
      setDraft('');
      // The reader may have typed on while the line was being sent. The function receives the
      // draft as it is at that moment, whereas `draft` is the one from the render in which the
      // form was submitted.
      if (!(await onSend(text))) changeDraft(id, (typed) => putBack(text, typed));
      // Comes before the pause, so that the question on leaving and the loading state end with the
      // sending itself. The pause still belongs to the function given to `run`.
      setSending(false);
      await new Promise((resolve) => setTimeout(resolve, pauseMs));
    });
  }

  const field = {
    ref,
    value: draft,
    onChange: (event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) =>
      setDraft(event.target.value),
  };
  // `isSending` covers the request alone; `canSend` also depends on `isRunning` and on there being
  // text after trimming.
  return { field, setDraft, submit, isSending, canSend: text !== '' && !isRunning };
}

export function ChatReplyForm(props: ReplyFormProps) {
  const { t } = useTranslation();
  const { field, submit, canSend } = useReply<HTMLInputElement>(props, PAUSE_MS);
  return (
    <form onSubmit={submit} className="flex items-center gap-2">
      <input
        {...field}
        aria-label={t('supportPage.writeMessage')}
        placeholder={t('supportPage.writeMessage')}
        maxLength={MAX_MESSAGE_LENGTH}
        enterKeyHint="send"
        autoComplete="off"
        className="control-field min-w-0 rounded-full"
      />
      <button
        type="submit"
        aria-label={t('common.send')}
        disabled={!canSend}
        className="flex size-12 shrink-0 items-center justify-center rounded-full bg-primary text-on-primary transition enabled:hover:brightness-110 enabled:active:scale-95 disabled:opacity-40"
      >
        <Icon name="send" size={22} />
      </button>
    </form>
  );
}

/**
 * Guests get no quick replies and no pause. Signed-in users may exceed the limit while editing, up
 * to twice its length, for instance when a template is added to a long draft; `submit` then
 * refuses the text with a message instead of the field cutting it off.
 */
export function TicketReplyForm({ isGuest, ...props }: ReplyFormProps & { isGuest?: boolean }) {
  const { t } = useTranslation();
  const { field, setDraft, submit, isSending, canSend } = useReply<HTMLTextAreaElement>(
    props,
    isGuest ? 0 : PAUSE_MS,
  );
  const placeholder = t(
    isGuest ? 'support.guestChat.replyPlaceholder' : 'support.replyPlaceholder',
  );
  return (
    <form onSubmit={submit} className="flex flex-col gap-2">
      {!isGuest && (
        <QuickReplies
          draft={field.value}
          onUse={(template) => setDraft(appendQuickReply(field.value, template))}
        />
      )}
      <TextArea
        {...field}
        aria-label={placeholder}
        placeholder={placeholder}
        maxLength={isGuest ? MAX_MESSAGE_LENGTH : 2 * MAX_MESSAGE_LENGTH}
        className="block max-h-40!"
      />
      <PrimaryButton
        type="submit"
        icon="send"
        loading={isSending}
        disabled={!canSend}
        className="sm:w-auto sm:self-end"
      >
        {t('support.guestChat.sendReply')}
      </PrimaryButton>
    </form>
  );
}
