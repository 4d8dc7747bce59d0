/*
 * Shows one support conversation with its header, its messages and a footer that depends on the
 * queue it is in. The queue is derived from the row and the current staff member on every render
 * and isn't stored, so a claim or close shows here once the row itself changes. Both actions run
 * through `write`, report a conflict as a warning, and tell the parent where the conversation
 * went. Two effects look after the keyboard focus: one when the pane opens, one when a change of
 * queue swaps the footer.
 */
import { Suspense, useEffect, useRef } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import { useTranslation } from '@/core/texts';
import { isSystemLine, kindOf, useThread } from '@/modules/support';
import { keepAboveForm } from '@/shell/keepAboveForm';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { IconButton } from '@/ui/IconButton';
import { PillButton } from '@/ui/PillButton';
import { QueryError } from '@/ui/QueryError';
import { useSheet } from '@/ui/useSheet';
import { claimConversation, closeConversation, useOpenConversation } from '../data/desk';
import { type InboxRow, nameOf, type Queue, queueOf } from '../rules/inbox';
import { showSuccess, showWarning, useWrite } from '../shared/feedback';
import { ChatComposer, TicketComposer } from './composers';
import { DeskThread } from './DeskThread';
import { KindIcon } from './SupportInboxItem';
import type { Replies } from './useReplies';

interface ConversationPaneProps {
  chat: InboxRow;
  replies: Replies;
  onBack: () => void;
  /** The conversation was claimed or closed here. */
  onMoved: (queue: Queue) => void;
}

export function ConversationPane({ chat, replies, onBack, onMoved }: ConversationPaneProps) {
  const { t } = useTranslation();
  const thread = useThread(chat.id);
  const [write, isBusy] = useWrite('Error changing conversation:', t('adminPage.failed'));
  const [isAsking, ask, stopAsking] = useSheet();
  useOpenConversation(chat);

  const staffId = getCurrentUserId();
  const queue = queueOf(chat, staffId);
  const isTicket = kindOf(chat) === 'ticket';
  // System lines are left out, so one that carries this staff member's id doesn't count as a first
  // reply.
  const hasReplied = thread.data?.some(
    (line) => line.sender_id === staffId && !isSystemLine(line.message),
  );

  const pane = useRef<HTMLElement>(null);
  useEffect(() => {
    // On a phone it takes the place of the list, with the row that was pressed.
    const pressed = document.activeElement as HTMLElement | null;
    // An element inside a hidden container has no `offsetParent`. On a wide screen the list stays
    // visible, so the focus stays on the pressed row and the arrow keys or Tab go on from there.
    if (!pressed?.offsetParent) pane.current?.focus();
  }, []);

  // The footer attaches this to an input, a text area or a paragraph, and the intersection type
  // lets one ref serve both kinds of field. While the claim button is shown nothing is attached,
  // and it is null.
  const next = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  // Tells a change made by a press in this pane from one that arrived with fresh data. It stays
  // true until the pane is mounted anew.
  const hasPressed = useRef(false);
  // Starts as the current queue, so the effect's first run sees no change and moves no focus.
  const before = useRef(queue);
  useEffect(() => {
    // With the queue, the button that had the focus disappears; a text field would open a phone's keyboard.
    const isOwn = hasPressed.current || queue !== 'mine';
    // Compare before overwriting: the next line makes both values equal.
    const hasChanged = before.current !== queue;
    before.current = queue;
    // Only a focus that fell back to the body is moved; one that rests elsewhere is left alone.
    // Going from 'unassigned' to 'mine' without a press here moves nothing, while going to
    // 'closed' focuses the status paragraph, which opens no keyboard.
    if (hasChanged && isOwn && document.activeElement === document.body) next.current?.focus();
  }, [queue]);

  // A falsy answer means that the claim didn't go through: the inbox view stays where it is and a
  // warning appears. A thrown error isn't caught here and goes to `write`.
  async function claim() {
    // Set before the request, because the row may change, and the effect run, while the answer is
    // still awaited.
    hasPressed.current = true;
    if (!(await claimConversation(chat))) return showWarning(t('adminPage.desk.changed'));
    // Without this the inbox would stay on the queue that the conversation has just left.
    onMoved('mine');
    showSuccess(t('admin.support.claimedToast'), 'back_hand');
  }

  // Follows the same steps as `claim`, but starts from the confirmation dialog and not from the
  // button itself.
  async function close() {
    hasPressed.current = true;
    if (!(await closeConversation(chat))) return showWarning(t('adminPage.desk.changed'));
    onMoved('closed');
    showSuccess(t('admin.support.closedToast'));
  }

  // 'mine' gives a composer and 'unassigned' the claim button. What remains, closed or assigned to
  // someone else, gives a status line that can take the focus.
  function footer() {
    if (queue === 'mine') {
      if (!isTicket) return <ChatComposer chat={chat} replies={replies} field={next} />;
      return (
        <TicketComposer chat={chat} replies={replies} field={next} isFirstReply={!hasReplied} />
      );
    }
    if (queue === 'unassigned') {
      return (
        <div className="flex flex-wrap items-center gap-3">
          <div className="flex-1 basis-36 text-sm">
            <p className="font-semibold">
              {t(isTicket ? 'admin.support.unassignedTicket' : 'admin.support.unassignedChat')}
            </p>
            <p className="text-on-surface-variant">{t('admin.support.claimToReply')}</p>
          </div>
          <PillButton tone="filled" icon="back_hand" isBusy={isBusy} onClick={() => write(claim)}>
            {t('admin.support.claimBtn')}
          </PillButton>
        </div>
      );
    }
    // Used only for the 'closed' queue; a colleague's conversation has one text for both kinds.
    const closed = isTicket ? 'admin.support.ticketClosed' : 'admin.support.chatClosed';
    return (
      <p
        ref={next}
        tabIndex={-1}
        role="status"
        className="py-2 text-center text-sm text-on-surface-variant outline-none"
      >
        {t(queue === 'closed' ? closed : 'admin.support.assignedToOther')}
      </p>
    );
  }

  return (
    <section
      ref={pane}
      tabIndex={-1}
      aria-label={chat.subject}
      className="flex min-w-0 flex-1 animate-fade-in flex-col outline-none"
    >
      <header className="flex items-center gap-3 border-b border-outline-variant/60 p-3">
        <IconButton
          icon="arrow_back"
          label={t('common.back')}
          onPress={onBack}
          className="-mx-1 md:hidden"
        />
        <div className="max-sm:hidden">
          <KindIcon chat={chat} />
        </div>
        <div className="min-w-0 flex-1">
          <h3 title={chat.subject} className="line-clamp-2 leading-tight font-semibold">
            {chat.subject}
          </h3>
          <p className="truncate text-sm text-on-surface-variant">
            {nameOf(chat) || t('admin.support.noName')}
            {isTicket && chat.contact_email && ` · ${chat.contact_email}`}
          </p>
        </div>
        {queue === 'mine' && (
          <PillButton
            tone="error"
            icon="lock"
            title={t(isTicket ? 'admin.support.closeTicket' : 'admin.support.closeChatBtn')}
            isBusy={isBusy}
            onClick={() => ask(true)}
          >
            {t('admin.support.closeBtn')}
          </PillButton>
        )}
      </header>
      <div className="flex min-h-0 flex-1 flex-col bg-surface-container-low">
        {thread.isError && <QueryError compact onRetry={() => void thread.refetch()} />}
        <Suspense>
          <DeskThread chat={chat} lines={thread.data} />
        </Suspense>
      </div>
      <div ref={keepAboveForm} className="border-t border-outline-variant/60 p-3">
        {footer()}
      </div>
      {isAsking && (
        <ConfirmationModal
          isOpen
          icon="lock"
          title={t('adminPage.desk.askClose')}
          message={t('adminPage.desk.closedForGood')}
          confirmText={t(isTicket ? 'admin.support.closeTicket' : 'admin.support.closeChatBtn')}
          onConfirm={() => {
            // The dialog goes first, so that it isn't left open over the pane while the request
            // runs.
            stopAsking();
            write(close);
          }}
          onClose={stopAsking}
        />
      )}
    </section>
  );
}
