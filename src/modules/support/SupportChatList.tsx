/*
 * Lists the live chats and starts new ones from a sheet. Submitting goes through run to the create
 * mutation, and the id in the mutation's result then triggers the effect that opens the
 * conversation. Navigation thus depends on the result and not on the submit handler.
 */
import { useEffect, useEffectEvent } from 'react';
import { useNavigate } from 'react-router';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { ListState } from '@/ui/ListState';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { useDraft } from '@/ui/useDraft';
import { useSheet } from '@/ui/useSheet';
import { useConversations, useCreateConversation } from './data/conversationList';
import { ConversationRow } from './lists/ConversationRow';
import { FloatingButton } from './lists/FloatingButton';
import { trimmed, useCreation } from './lists/form';
import { NewChatSheet } from './lists/NewChatSheet';

export default function SupportChatList() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const chats = useConversations('chat');
  const create = useCreateConversation('chat');
  const [isWriting, open, close] = useSheet();
  // The draft belongs to the page because the sheet is unmounted on closing, which would discard
  // any state of its own.
  const [draft, set] = useDraft({ subject: '', contact_name: '', description: '' });
  const { run, isRunning } = useCreation('chats');

  // An open sheet has a history entry, whose place the conversation takes.
  const enter = useEffectEvent((id: string) =>
    navigate(`/support-chat/${id}`, { replace: isWriting }),
  );
  const createdId = create.data?.id;
  // Only the id is a dependency, so opening or closing the sheet does not navigate again; the
  // effect event still reads the current isWriting. With the sheet open, its history entry is
  // replaced and Back leads to the list. If it was closed before the answer came, the conversation
  // is pushed as a new entry.
  useEffect(() => {
    if (createdId) void enter(createdId);
  }, [createdId]);

  const createSupportChat = () => create.mutateAsync(trimmed(draft));

  return (
    <>
      <SettingsHeader title={t('support.chats.title')} />
      <main className="page-column space-y-3 pt-4 pb-28">
        <ListState
          query={chats}
          empty={
            <EmptyState
              icon="forum"
              title={t('support.chats.empty')}
              description={t('support.chats.emptyDesc')}
            />
          }
        >
          {(rows) =>
            rows.map((chat) => (
              <ConversationRow
                key={chat.id}
                chat={chat}
                fallback={t('support.chats.conversation')}
              />
            ))
          }
        </ListState>
        <FloatingButton
          icon="chat_add_on"
          label={t('support.chats.newChatTitle')}
          onPress={() => open(true)}
        />
      </main>
      {isWriting && (
        <NewChatSheet
          draft={draft}
          set={set}
          isSending={isRunning}
          onSubmit={() => void run(createSupportChat)}
          onClose={close}
        />
      )}
    </>
  );
}
