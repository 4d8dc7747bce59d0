/*
 * Lists the support conversations with the search, tabs and chips that narrow them down. The
 * filter state isn't kept here: every control reports its change through `onViewChange`, and the
 * new `view` comes back as a prop and goes through `filterInbox`. Badges and filter choices are
 * computed from the unfiltered rows, so they don't shrink as the staff member searches. The one
 * state of its own is the on-duty switch.
 */
import type { UseQueryResult } from '@tanstack/react-query';
import { memo, useState } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import { useTranslation } from '@/core/texts';
import { categoryName, kindOf } from '@/modules/support';
import { FilterChip } from '@/ui/FilterChip';
import { Icon } from '@/ui/Icon';
import { QueryFallback } from '@/ui/ListState';
import { LongList } from '@/ui/LongList';
import { SearchInput } from '@/ui/SearchInput';
import { Tabs } from '@/ui/Tabs';
import { Toggle } from '@/ui/Toggle';
import { useOnDuty } from '../data/desk';
import {
  filterInbox,
  type InboxRow,
  type InboxView,
  QUEUES,
  type Queue,
  queueOf,
} from '../rules/inbox';
import { countText, SupportInboxItem } from './SupportInboxItem';

/**
 * The query's fields are passed one by one and not as one object. `memo` compares props by
 * identity, and a query result that is a new object after an update would defeat it.
 */
interface InboxProps extends Pick<UseQueryResult, 'isPending' | 'fetchStatus' | 'refetch'> {
  rows: InboxRow[] | undefined;
  view: InboxView;
  /**
   * Takes just the fields that change, not a whole view.
   */
  onViewChange: (changes: Partial<InboxView>) => void;
  selectedId: string | undefined;
  /**
   * Undefined clears the selection, which also closes the open conversation.
   */
  onSelect: (id: string | undefined) => void;
}

/**
 * Keeps the order of first appearance and drops null and empty strings: 'es', null, '', 'en', 'es'
 * gives 'es', 'en'. `FilterRow` relies on this, as it uses the empty string for its own "all"
 * chip.
 */
const distinct = (values: (string | null)[]) =>
  [...new Set(values)].filter((value): value is string => !!value);

/** Memoised, so that typing a reply doesn't filter thousands of conversations. */
export const Inbox = memo(function Inbox(props: InboxProps) {
  // `query` collects what is left over, the three fields that `QueryFallback` needs.
  const { rows: loaded, view, onViewChange, selectedId, onSelect, ...query } = props;
  const { t } = useTranslation();
  // Starts as off duty whenever the inbox is mounted; nothing here remembers the switch.
  const [isOnline, setOnline] = useState(false);
  useOnDuty(isOnline);

  const staffId = getCurrentUserId();
  // An empty list lets the filters and tabs render while loading. `loaded` itself still tells "not
  // here yet" from "nothing found" further down.
  const rows = loaded ?? [];
  // Feeds the queue badges and the category chips, which concern one kind only. The language chips
  // come from all rows, so they stay the same when the kind changes.
  const ofKind = rows.filter((row) => kindOf(row) === view.kind);
  const shown = filterInbox(rows, view, staffId);
  // Counts a queue whatever the search and chips say. Twelve unassigned chats give "9+", none
  // gives no badge, and closed conversations aren't counted at all, as they need no work.
  const badgeOf = (queue: Queue) =>
    queue === 'closed'
      ? undefined
      : countText(ofKind.filter((row) => queueOf(row, staffId) === queue).length);

  return (
    // The filters scroll away with the list: on a phone they would leave it no room.
    <div className="min-h-0 flex-1 overflow-y-auto">
      <div className="space-y-2 p-3">
        <div className="flex flex-wrap items-center gap-2">
          <h2 className="flex-1 text-lg font-semibold">{t('admin.support.inbox')}</h2>
          <span
            className={`text-sm font-medium ${isOnline ? 'text-success' : 'text-on-surface-variant'}`}
          >
            {isOnline ? `● ${t('admin.support.online')}` : `○ ${t('admin.support.offline')}`}
          </span>
          <Toggle ariaLabel={t('admin.support.online')} checked={isOnline} onChange={setOnline} />
        </div>
        <SearchInput
          placeholder={t('admin.support.searchByField')}
          value={view.search}
          onChange={(search) => onViewChange({ search })}
        />
        <Tabs
          label={t('adminPage.desk.kind')}
          tabs={[
            { value: 'chat', icon: 'forum', label: t('admin.support.chats') },
            { value: 'ticket', icon: 'confirmation_number', label: t('admin.support.tickets') },
          ]}
          value={view.kind}
          onChange={(kind) => {
            // The other kind starts at its unassigned queue, and the selection is dropped, because
            // the open conversation would belong to the kind that was just left.
            onViewChange({ kind, queue: 'unassigned' });
            onSelect(undefined);
          }}
        />
        <Tabs
          variant="underline"
          label={t('adminPage.desk.queue')}
          tabs={QUEUES.map((value) => ({
            value,
            label: t(`admin.support.${value}`),
            badge: badgeOf(value),
          }))}
          value={view.queue}
          onChange={(queue) => onViewChange({ queue })}
        />
        {view.kind === 'ticket' && (
          <FilterRow
            label={t('admin.support.category')}
            values={distinct(ofKind.map((row) => row.category))}
            format={(category) => categoryName(t, category)}
            chosen={view.category}
            onChoose={(category) => onViewChange({ category })}
          />
        )}
        <FilterRow
          label={t('settings.language')}
          values={distinct(rows.map((row) => row.language))}
          format={(code) => code.toUpperCase()}
          chosen={view.language}
          onChoose={(language) => onViewChange({ language })}
        />
      </div>
      {!loaded && <QueryFallback query={query} />}
      {loaded && shown.length === 0 && (
        <p className="flex flex-col items-center gap-2 px-6 py-10 text-center text-sm text-on-surface-variant">
          <Icon name="inbox" size={32} />
          {t('admin.support.empty')}
        </p>
      )}
      <LongList rows={shown} rowHeight={4.25}>
        {(chat) => (
          <SupportInboxItem
            chat={chat}
            selected={chat.id === selectedId}
            onClick={() => onSelect(chat.id)}
          />
        )}
      </LongList>
    </div>
  );
});

/**
 * The caller holds the choice; the row only shows it and reports presses.
 */
interface FilterRowProps {
  label: string;
  values: string[];
  format?: (value: string) => string;
  /** Empty for all. */
  chosen: string;
  onChoose: (value: string) => void;
}

/**
 * Puts an empty string before the values as the chip for "all", which is active when `chosen` is
 * empty. The values must be distinct and not empty, since each serves as a React key. `format`
 * changes just the visible label, so for 'es' the chip reads "ES" while 'es' is what gets
 * reported.
 */
function FilterRow({ label, values, format = String, chosen, onChoose }: FilterRowProps) {
  const { t } = useTranslation();
  // With no values there is nothing to choose, and the "all" chip alone would be pointless.
  if (values.length === 0) return null;
  return (
    <fieldset aria-label={label} className="scroll-row -mx-1 min-w-0 items-center gap-1.5 p-1">
      <span className="shrink-0 text-xs text-on-surface-variant">{label}:</span>
      {['', ...values].map((value) => (
        <FilterChip
          key={value}
          label={value ? format(value) : t('admin.support.all')}
          active={value === chosen}
          onPress={() => onChoose(value)}
        />
      ))}
    </fieldset>
  );
}
