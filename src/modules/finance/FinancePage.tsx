/*
 * Shows the finance page once its lists are there, and a skeleton or the failed query until then.
 * `FinancePage` only decides between these; `Finances` does the work with complete lists. There
 * the active account narrows the transactions for the month's summary and the activity list, while
 * the account cards and the sheets get all of them. The child components open dialogs through one
 * shared sheet state, so opening another replaces the one before.
 */
import { useMemo } from 'react';
import { useNavigate } from 'react-router';
import { getCurrentUserId } from '@/core/auth/session';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { BottomNav } from '@/ui/chrome/BottomNav';
import { useAddButton, usePageRequest } from '@/ui/chrome/pageRequests';
import { TopAppBar } from '@/ui/chrome/TopAppBar';
import { HeaderActionButton } from '@/ui/HeaderActionButton';
import { QueryFallback } from '@/ui/ListState';
import { useSheet } from '@/ui/useSheet';
import { type FinanceAccount, useFinanceAccounts } from './data/accounts';
import { type FinanceCategory, useFinanceCategories } from './data/categories';
import { useLateAmounts } from './data/lateAmounts';
import { useLostReceipts } from './data/receiptUploads';
import { useRecurringRun } from './data/recurring';
import {
  type FinanceTransaction,
  fetchTransaction,
  useFinanceTransactions,
  useSameCurrencies,
} from './data/transactions';
import { AccountCards } from './page/AccountCards';
import { Activity } from './page/Activity';
import { FinanceFirstRun } from './page/FinanceFirstRun';
import { FinancePageSkeleton } from './page/FinancePageSkeleton';
import { FinanceSheets, type OpenSheet } from './page/FinanceSheets';
import { MonthSummary } from './page/MonthSummary';
import { QuickActions } from './page/QuickActions';
import { useActiveAccount } from './page/useActiveAccount';
import { builtInCategories } from './rules/categories';

/**
 * Data is tested before the loading flags, so lists that are already there stay on screen during a
 * reload or after a failed one.
 */
export default function FinancePage() {
  const { t } = useTranslation();
  const accounts = useFinanceAccounts();
  const transactions = useFinanceTransactions();
  const categories = useFinanceCategories();

  // Accounts and transactions must have data, but categories need only have stopped loading: if
  // they failed or came back empty, the built-in ones are used and the page still opens.
  if (accounts.data && transactions.data && !categories.isLoading) {
    return (
      <Finances
        accounts={accounts.data}
        transactions={transactions.data}
        categories={categories.data?.length ? categories.data : builtInCategories}
      />
    );
  }
  // Has to come before the fallback below, or a first load would look like a failure.
  if (accounts.isLoading || transactions.isLoading || categories.isLoading) {
    return <FinancePageSkeleton />;
  }
  // Reached when nothing is loading but accounts or transactions have no data. The fallback gets
  // the query that lacks it, accounts first.
  return (
    <>
      <TopAppBar title={t('dashboard.moduleFinance')} />
      <main className="page-column py-4">
        <QueryFallback query={accounts.data ? transactions : accounts} />
      </main>
      <BottomNav />
    </>
  );
}

interface FinancesProps {
  accounts: FinanceAccount[];
  transactions: FinanceTransaction[];
  categories: FinanceCategory[];
}

/**
 * A component of its own because hooks can't be called conditionally: the ones below start only
 * when the lists have arrived.
 */
function Finances({ accounts, transactions, categories }: FinancesProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // `FinanceFirstRun` takes the place of `FinanceSheets` while the preference is off. Resetting
  // the finance data turns it off again, which brings the first run back.
  const isFirstRun = usePreferencesStore(({ preferences }) => !preferences.finance_onboarding);
  const { account, choose } = useActiveAccount(accounts);
  const [sheet, open, close] = useSheet<OpenSheet>();
  const accountId = account?.id;
  // Depends on the account's id and not on the object, so a reloaded account with the same id
  // doesn't cause the list to be filtered again.
  const own = useMemo(
    () => transactions.filter((row) => row.account_id === accountId),
    [transactions, accountId],
  );
  // Shared by the add button, the `openModal` request and the activity list, so that all three
  // open the same editor.
  const addExpense = () => open({ name: 'editor', type: 'expense' });

  // These hooks return nothing that is used here; they are called for their effects while the page
  // is open. The recurring run is told whether there is an account at all.
  useSameCurrencies(accounts, transactions);
  useLateAmounts();
  useLostReceipts();
  useRecurringRun(accounts.length > 0);
  useAddButton(addExpense);
  usePageRequest('openModal', (name) => name === 'transaction' && addExpense());
  // Searches all transactions, not just those of the active account. One that isn't in the loaded
  // list is fetched by its id; if that fails, the error becomes undefined and no sheet opens.
  usePageRequest('openTransactionId', async (id) => {
    const transaction =
      transactions.find((row) => row.id === id) ??
      (await fetchTransaction(getCurrentUserId(), id).catch(() => undefined));
    if (transaction) open({ name: 'details', transaction });
  });

  return (
    <>
      <TopAppBar title={t('dashboard.moduleFinance')} />
      <main className="page-column grid grid-cols-1 items-start gap-6 py-4 lg:grid-cols-2">
        <div className="flex min-w-0 flex-col gap-5 lg:sticky lg:bottom-28 lg:min-h-[calc(100dvh-12.5rem)] lg:self-end">
          <div className="flex items-center justify-between">
            <h1 className="text-2xl font-bold">{t('financePage.overview')}</h1>
            <HeaderActionButton
              icon="settings"
              label={t('finance.settings')}
              onPress={() => void navigate('/settings/finance')}
            />
          </div>
          <AccountCards
            accounts={accounts}
            transactions={transactions}
            activeId={account?.id}
            onChoose={choose}
            onOptions={(one) => open({ name: 'accountOptions', account: one })}
            onAdd={() => open({ name: 'account' })}
          />
          <QuickActions
            onAdd={(type) => open({ name: 'editor', type })}
            onTransfer={() => open({ name: 'transfer' })}
          />
          <MonthSummary account={account} transactions={own} categories={categories} />
        </div>
        <Activity
          account={account}
          transactions={own}
          categories={categories}
          onSelect={(transaction) => open({ name: 'details', transaction })}
          onAddExpense={addExpense}
        />
      </main>
      <BottomNav />
      {isFirstRun ? (
        <FinanceFirstRun />
      ) : (
        <FinanceSheets
          sheet={sheet}
          open={open}
          close={close}
          accounts={accounts}
          transactions={transactions}
          categories={categories}
          active={account}
          onNewAccount={choose}
        />
      )}
    </>
  );
}
