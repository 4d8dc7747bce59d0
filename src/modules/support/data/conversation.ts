import { useEffect } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import { defineQuery, must, queryClient, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import { type Change, openFeed } from '@/core/data/feeds';
import { type Conversation, isIdle } from '../rules/conversations';
import { publicName, type SupportMessage } from '../rules/messages';
import { chatRows, listedConversations } from './conversationList';
import { addToThread, changeQuietly, rereadThread, useThread } from './messages';
import { deadline, readAgain } from './requests';

/** When the page was opened: only its opening closes an idle conversation, not a wait on the page. */
let openedAt = Date.now();

const conversationQuery = defineQuery(
  'support_conversation',
  async (userId, id: string): Promise<Conversation | null> => {
    const chat = await must(chatRows.select(userId).eq('id', id).maybeSingle());
    // Decided on a fresh row only: a cached one knows nothing of yesterday's answer.
    if (!chat || !isIdle(chat, openedAt)) return chat;
    changeQuietly(id, { status: 'closed' });
    return { ...chat, status: 'closed' };
  },
  { persist: false },
);

/** Keeps an open conversation live and read; returns the function that stops it. */
function loadSupportConversation(id: string) {
  const { queryKey } = conversationQuery(id);
  const markRead = () => changeQuietly(id, { unread_user_count: 0 });

  function onChange(change: Change) {
    if (change.table === 'support_messages') {
      addToThread(id, change.new as unknown as SupportMessage);
      markRead();
      return;
    }
    // Every line also changes the row's counters, which the page doesn't show.
    const { status, claimed_by } = change.new as Conversation;
    const known = queryClient.getQueryData(queryKey);
    if (known?.status !== status || known.claimed_by !== claimed_by) void readAgain(queryKey);
  }

  openedAt = Date.now();
  markRead();
  return openFeed(
    `chat_view_${id}_${getCurrentUserId()}`,
    [
      { table: 'support_chats', event: 'UPDATE', filter: `id=eq.${id}` },
      { table: 'support_messages', event: 'INSERT', filter: `chat_id=eq.${id}` },
    ],
    onChange,
    () => {
      void readAgain(queryKey);
      void rereadThread(id);
      markRead();
    },
  );
}

/** One of the user's conversations with its lines. */
export function useConversation(id: string) {
  useEffect(() => loadSupportConversation(id), [id]);
  const { data: chat } = useUserQuery(conversationQuery(id), {
    staleTime: 0,
    placeholderData: () => listedConversations().find((row) => row.id === id),
  });
  return { chat, thread: useThread(id) };
}

const staffNamesQuery = defineQuery(
  'support_staff_names',
  async (_userId, ids: string[]): Promise<Partial<Record<string, string>>> => {
    const cards = await must(db.from('app_user_cards').select('id, full_name').in('id', ids));
    return Object.fromEntries(cards.map(({ id, full_name }) => [id, publicName(full_name)]));
  },
  { persist: false },
);

/** The names of the staff who wrote these lines, by their ids. */
export function useStaffNames(lines: readonly SupportMessage[] = []) {
  const ids = [...new Set(lines.flatMap((line) => (line.is_staff && line.sender_id) || []))];
  return useUserQuery(staffNamesQuery(ids), {
    enabled: ids.length > 0,
    placeholderData: (before) => before,
  }).data;
}

export const useRateConversation = (id: string) =>
  useUserMutation(async (_userId, { stars, comment }: { stars: number; comment: string }) => {
    const rating = { rating: stars, rating_feedback: comment.trim() || null };
    const update = db.from('support_chats').update(rating).eq('id', id);
    const rated = await must(update.select().abortSignal(deadline()).single());
    // Only a closed one is rated, even if the write of its automatic close was lost.
    queryClient.setQueryData(conversationQuery(id).queryKey, { ...rated, status: 'closed' });
  });
