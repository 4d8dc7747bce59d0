/*
 * Keeps one cached list of the user's conversations, latest activity first, and serves chats and
 * tickets as filtered views of it. A change from the feed isn't patched in: it has the whole list
 * read again. Creating a conversation counts the open ones in that same cached list, then inserts
 * a row whose id survives a retry.
 */
import { useEffect } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import { defineQuery, queryClient, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/data/database';
import { openFeed } from '@/core/data/feeds';
import { ownRows } from '@/core/data/ownRows';
import { randomUuid } from '@/core/ids';
import { storedLanguage } from '@/core/texts';
import {
  type Conversation,
  type ConversationKind,
  kindOf,
  MAX_OPEN,
  OPEN_LIMIT_WORDS,
} from '../rules/conversations';
import { deadline, insertOrFind, readAgain, useAttempt } from './requests';

export const chatRows = ownRows('support_chats');

const chatsQuery = defineQuery('support_chats', (userId) =>
  chatRows.list(userId, (query) => query.order('updated_at', { ascending: false })),
);

/**
 * Looks into the cache without fetching, so an empty list can also mean that nothing has been
 * loaded yet.
 */
export const listedConversations = () => queryClient.getQueryData(chatsQuery().queryKey) ?? [];

const ofKind = {
  chat: (rows: Conversation[]) => rows.filter((row) => kindOf(row) === 'chat'),
  ticket: (rows: Conversation[]) => rows.filter((row) => kindOf(row) === 'ticket'),
};

/** The user's conversations of one kind, latest activity first, kept live. */
export function useConversations(kind: ConversationKind) {
  useEffect(() => {
    const userId = getCurrentUserId();
    const watched = { table: 'support_chats', filter: `user_id=eq.${userId}` };
    // Serves both callbacks of the feed, for a change and for a join, so the list is reread in
    // either case.
    const reread = () => void readAgain(chatsQuery.queryKey);
    return openFeed(`${kind}s_list_${userId}`, watched, reread, reread);
  }, [kind]);
  return useUserQuery(chatsQuery(), { staleTime: 0, select: ofKind[kind] });
}

export interface NewConversation {
  subject: string;
  description: string;
  contact_name: string;
}

export interface NewTicket extends NewConversation {
  category: string;
  contact_email: string;
}

export function useCreateConversation(kind: ConversationKind) {
  const attempt = useAttempt(randomUuid);
  return useUserMutation(
    (userId, values: NewConversation | NewTicket) =>
      attempt(values, async (id) => {
        // An earlier try whose answer was lost may already be listed under this id, and mustn't
        // count against its own retry.
        const others = ofKind[kind](listedConversations()).filter((row) => row.id !== id);
        // Exactly MAX_OPEN other open ones already refuse; one fewer passes. Chats and tickets are
        // counted apart.
        if (others.filter(({ status }) => status === 'open').length >= MAX_OPEN) {
          throw new Error(OPEN_LIMIT_WORDS);
        }
        // Staff address people by this name, but the conversation doesn't depend on it.
        await db
          .from('app_users')
          .update({ full_name: values.contact_name })
          .eq('id', userId)
          .abortSignal(deadline());
        // Spread after the form's values, so these fields win over any of the same name.
        const row = { id, user_id: userId, status: 'open', type: kind, language: storedLanguage() };
        return insertOrFind('support_chats', { ...values, ...row });
      }),
    { refreshes: [chatsQuery, 'user_profile'] },
  );
}
