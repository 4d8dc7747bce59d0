/*
 * Lays out the support desk: the inbox beside the chosen conversation, or one of the two at a time
 * on a narrow screen. It owns the state that both halves need, which is the selected id, the inbox
 * view and the reply drafts. Choosing a row sets the id, the row found by it is shown in a pane
 * keyed by that id, and a claim or close in the pane moves the inbox view to the conversation's
 * new queue.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { kindOf } from '@/modules/support';
import { Icon } from '@/ui/Icon';
import { useDraft } from '@/ui/useDraft';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useInbox } from '../data/desk';
import type { InboxView } from '../rules/inbox';
import { ConversationPane } from './ConversationPane';
import { Inbox } from './Inbox';
import { useReplies } from './useReplies';

export default function AdminSupportTab() {
  const { t } = useTranslation();
  const inbox = useInbox();
  // Kept above the pane, which is mounted anew for each conversation and would lose the drafts.
  const replies = useReplies();
  const [selectedId, select] = useState<string>();
  const [view, setView] = useDraft<InboxView>({
    kind: 'chat',
    queue: 'unassigned',
    category: '',
    language: '',
    search: '',
  });
  // Looked up on each render, so the pane gets the refreshed row, and an id that is no longer in
  // the data falls back to the placeholder.
  const chat = inbox.data?.find(({ id }) => id === selectedId);
  // The count drops from 1 to 0 when the pane closes, which on a narrow screen is when the hidden
  // list comes back.
  const list = useFocusAfterRemoval<HTMLDivElement>(chat ? 1 : 0);

  return (
    <div className="control-card flex min-h-0 flex-1 overflow-hidden">
      <div
        ref={list}
        tabIndex={-1}
        className={`min-w-0 flex-1 flex-col border-outline-variant/60 outline-none md:flex md:w-84 md:flex-none md:border-r lg:w-96 ${chat ? 'hidden' : 'flex'}`}
      >
        <Inbox
          rows={inbox.data}
          isPending={inbox.isPending}
          fetchStatus={inbox.fetchStatus}
          refetch={inbox.refetch}
          view={view}
          onViewChange={setView}
          selectedId={selectedId}
          onSelect={select}
        />
      </div>
      {chat ? (
        <ConversationPane
          key={chat.id}
          chat={chat}
          replies={replies}
          onBack={() => select(undefined)}
          onMoved={(queue) => setView({ queue, kind: kindOf(chat) })}
        />
      ) : (
        <p className="hidden flex-1 flex-col items-center justify-center gap-3 p-6 text-on-surface-variant md:flex">
          <Icon name="chat_bubble_outline" size={40} />
          {t('admin.support.selectChat')}
        </p>
      )}
    </div>
  );
}
