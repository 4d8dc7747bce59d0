/*
 * Lists one account's transactions under filter chips and a search field, whose state lives here.
 * The categories in use decide which chips are offered; the chosen chip, the period and the search
 * text then narrow the rows. A tapped row goes to the parent through `onSelect`.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { LongList } from '@/ui/LongList';
import { SearchInput } from '@/ui/SearchInput';
import type { FinanceAccount } from '../data/accounts';
import type { FinanceCategory } from '../data/categories';
import type { FinanceTransaction } from '../data/transactions';
import { categoriesInUse, filterTransactions } from '../rules/list';
import { ActivityFilters, type Filters } from './ActivityFilters';
import { ROW_HEIGHT, TransactionRow } from './TransactionRow';

interface ActivityProps {
  account: FinanceAccount | undefined;
  transactions: FinanceTransaction[];
  categories: FinanceCategory[];
  onSelect: (transaction: FinanceTransaction) => void;
  onAddExpense: () => void;
}

/** One account's transactions, with search and filters. */
export function Activity({
  account,
  transactions,
  categories,
  onSelect,
  onAddExpense,
}: ActivityProps) {
  const { t } = useTranslation();
  // The choices as stored; what is applied is worked out from them below, as `kind` and `period`.
  const [filters, setFilters] = useState<Filters>({
    kind: 'all',
    month: undefined,
    day: undefined,
  });
  const [search, setSearch] = useState('');

  const accountId = account?.id;
  // Depends on the account and not on the filters, so narrowing the list does not make chips
  // vanish.
  const used = useMemo(
    () => categoriesInUse(categories, transactions, accountId),
    [categories, transactions, accountId],
  );
  const byId = useMemo(() => new Map(categories.map((one) => [one.id, one])), [categories]);
  // A category's chip disappears with its last transaction, or when the account changes.
  const isOffered = ['incomes', 'expenses', ...used.map(({ id }) => id)].includes(filters.kind);
  // The stored choice is left alone, so returning to an account that uses the category brings its
  // filter back. That lasts until another filter is changed: `ActivityFilters` receives this
  // effective kind and spreads it into what it reports, so 'all' is then stored.
  const kind = isOffered ? filters.kind : 'all';
  // The month wins: with month 2026-01 and day 2026-02-15 both set, the list is filtered by
  // 2026-01.
  const period = filters.month ?? filters.day;
  const rows = useMemo(
    () => filterTransactions(transactions, { accountId, kind, period, search }),
    [transactions, accountId, kind, period, search],
  );

  // The empty state covers an account without transactions as well as filters that match nothing,
  // and its button adds an expense rather than trying again.
  return (
    <section className="min-w-0">
      <h2 className="mb-3 text-lg font-semibold">{t('finance.recentActivity')}</h2>
      <ActivityFilters filters={{ ...filters, kind }} onChange={setFilters} categories={used} />
      <SearchInput
        placeholder={t('finance.searchPlaceholder')}
        value={search}
        onChange={setSearch}
        className="my-3"
      />
      {rows.length === 0 ? (
        <EmptyState
          icon="receipt_long"
          title={t('finance.noResults')}
          description={t('finance.noResultsDesc')}
          retryText={t('finance.addExpense')}
          onRetry={onAddExpense}
        />
      ) : (
        <div className="control-card px-2 py-1">
          <LongList rows={rows} rowHeight={ROW_HEIGHT}>
            {(row) => (
              <TransactionRow
                transaction={row}
                category={byId.get(row.category_id ?? '')}
                currency={account?.currency}
                onSelect={onSelect}
              />
            )}
          </LongList>
        </div>
      )}
    </section>
  );
}
