import { allRows, defineQuery, queryClient, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import { randomUuid } from '@/core/ids';
import { mergeMessages, type SupportMessage } from '../rules/messages';
import { insertOrFind, readAgain, useAttempt } from './requests';

const threadQuery = defineQuery(
  'support_thread',
  async (_userId, chatId: string): Promise<SupportMessage[]> => {
    const lines = db.from('support_messages').select();
    const read = await allRows(lines.eq('chat_id', chatId).order('created_at'));
    // The feed may have delivered newer lines while this read was under way.
    return mergeMessages(read, queryClient.getQueryData(threadQuery(chatId).queryKey));
  },
  { persist: false },
);

/** A conversation's lines. Keep them live with `addToThread`, and `rereadThread` on every join. */
export const useThread = (chatId: string) => useUserQuery(threadQuery(chatId), { staleTime: 0 });

export const rereadThread = (chatId: string) => readAgain(threadQuery(chatId).queryKey);

export function addToThread(chatId: string, line: SupportMessage) {
  const { queryKey } = threadQuery(chatId);
  if (queryClient.getQueryData(queryKey)) {
    queryClient.setQueryData(queryKey, (known) => mergeMessages(known, [line]));
  } else {
    void rereadThread(chatId);
  }
}

/** Writes a line as the signed-in user, holder or staff. It shows without waiting for the feed. */
export function useSendMessage() {
  const attempt = useAttempt(randomUuid);
  return useUserMutation(async (userId, { chatId, text }: { chatId: string; text: string }) => {
    const line = await attempt([chatId, text], (id) =>
      insertOrFind('support_messages', { id, chat_id: chatId, sender_id: userId, message: text }),
    );
    addToThread(chatId, line);
    changeQuietly(chatId, { updated_at: new Date().toISOString() });
    return line;
  });
}

/** Upkeep whose failure must not stop anything: counters, the time of activity, the automatic close. */
export function changeQuietly(
  chatId: string,
  changes: {
    updated_at?: string;
    status?: 'closed';
    unread_user_count?: 0;
    unread_admin_count?: 0;
  },
) {
  // The client sends a request only once somebody waits for it.
  void Promise.allSettled([db.from('support_chats').update(changes).eq('id', chatId)]);
}
