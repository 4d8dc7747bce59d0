/*
 * Lists the user's tickets with a search box above them. The tickets come from `useConversations`,
 * the typed query stays in local state, and the rows are filtered again on each render. There are
 * two empty messages: one handed to `ListState` for having no tickets, and one below the search
 * box for a query that matches none.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { ListState } from '@/ui/ListState';
import { SearchInput } from '@/ui/SearchInput';
import { useConversations } from '../data/conversationList';
import { categoryName, searchTickets } from '../rules/conversations';
import { ConversationRow } from './ConversationRow';

export function OwnTickets() {
  const { t } = useTranslation();
  const tickets = useConversations('ticket');
  const [query, setQuery] = useState('');
  // `data` may be undefined until the tickets arrive, hence the empty array. The search looks at a
  // ticket's id and subject, not at its category or preview.
  const found = searchTickets(tickets.data ?? [], query);

  return (
    <ListState
      query={tickets}
      empty={
        <EmptyState
          icon="confirmation_number"
          title={t('support.tickets.empty')}
          description={t('support.tickets.emptyDesc')}
        />
      }
    >
      {() => (
        <div className="space-y-3">
          <SearchInput
            placeholder={t('support.tickets.searchPlaceholder')}
            value={query}
            onChange={setQuery}
          />
          {found.map((ticket) => (
            <ConversationRow
              key={ticket.id}
              chat={ticket}
              fallback={
                ticket.category
                  ? t('support.categoryPrefix', { category: categoryName(t, ticket.category) })
                  : t('support.ticketFallback')
              }
            />
          ))}
          {found.length === 0 && (
            <EmptyState
              icon="search_off"
              title={t('support.tickets.noSearchMatchTitle')}
              description={t('support.tickets.noSearchMatchDesc')}
            />
          )}
        </div>
      )}
    </ListState>
  );
}
