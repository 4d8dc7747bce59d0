/*
 * Drives the finance editors through their fields and buttons, with accounts and payments first
 * written through the app's data hooks. Page feeds the open form from the live lists, so a row
 * written in the middle of a test reaches the form the way a change from another device would.
 * Saving goes on after the click has returned, which is why the stored rows are polled for.
 * Accounts must exist before show is called, because the forms take their rows as props.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { queryClient } from '@/core/data';
import { mount, userPerTest, write } from '@/core/testing/services';
import { loadTexts, TranslationProvider } from '@/core/texts';
import type { CloseSheet } from '@/ui/useSheet';
import { type FinanceAccount, useCreateAccount, useFinanceAccounts } from '../data/accounts';
import { supportedCurrencies } from '../data/currencies';
import {
  runDueRecurringTransactions,
  useCreateRecurringTransaction,
  useUpdateRecurringTransaction,
} from '../data/recurring';
import {
  type FinanceTransaction,
  useCreateTransaction,
  useFinanceTransactions,
} from '../data/transactions';
import { AccountEditor } from '../editors/AccountEditor';
import { RecurringEditor } from '../editors/RecurringEditor';
import { TransactionEditor } from '../editors/TransactionEditor';
import { TransferEditor } from '../editors/TransferEditor';

// Fields and buttons are found by their Spanish words, so the texts must be there before a form is
// drawn.
for (const name of [
  'finance',
  'financeForms',
  'financePage',
  'transactionModal',
  'addAccountModal',
  'accountOptions',
] as const) {
  await loadTexts('es', name);
}
// A dialog left over from one test would make findByRole throw in the next, since it accepts
// exactly one match.
afterEach(cleanup);

const { user, stored } = userPerTest();
const openAccount = write(useCreateAccount);

/**
 * Does nothing, so a form stays in the document after saving; edit in the last test therefore
 * begins with cleanup.
 */
const close = (() => {}) as CloseSheet;

type Form = (accounts: FinanceAccount[], transactions: FinanceTransaction[]) => ReactNode;

/**
 * Draws nothing until both lists have arrived; an empty list counts as arrived, since an empty
 * array is truthy. When a list changes, form is called again and the open editor gets the new rows
 * as props, keeping what has been typed into it.
 */
function Page({ form }: { form: Form }) {
  const accounts = useFinanceAccounts().data;
  const transactions = useFinanceTransactions().data;
  return accounts && transactions && form(accounts, transactions);
}

/** Renders a form as its page does, with the rows as they are listed at the moment. */
async function show(form: Form) {
  render(
    <QueryClientProvider client={queryClient}>
      <TranslationProvider>
        <Page form={form} />
      </TranslationProvider>
    </QueryClientProvider>,
  );
  await screen.findByRole('dialog');
}

/**
 * Replaces the whole value in one change event. For the selects the value is an option's position
 * in its list, not an id or a code.
 */
const fill = (label: RegExp, value: string) =>
  fireEvent.change(screen.getByLabelText(label), { target: { value } });
const press = (name: RegExp) => fireEvent.click(screen.getByRole('button', { name }));

test.each([
  [
    'an expense',
    'finance_transactions',
    (accounts: FinanceAccount[]) => (
      <TransactionEditor
        accounts={accounts}
        categories={[]}
        activeAccountId={accounts[0]?.id}
        onClose={close}
      />
    ),
  ],
  ['a rule', 'finance_recurring_transactions', () => <RecurringEditor onClose={close} />],
  [
    'a transfer',
    'finance_transactions',
    (accounts: FinanceAccount[]) => (
      <TransferEditor accounts={accounts} activeAccountId={undefined} onClose={close} />
    ),
  ],
])('%s keeps account and currency while another device changes both', async (_, table, form) => {
  await openAccount({ name: 'Efectivo', currency: 'EUR' });
  const { id } = await openAccount({ name: 'Banco', currency: 'EUR' });
  await show(form);
  fill(/^(Cantidad|Monto)/, '100');
  // Not every form need have this field: query gives null where get would throw.
  const name = screen.queryByLabelText(/^Concepto/);
  if (name) fireEvent.change(name, { target: { value: 'Pan' } });

  await user.client.rpc('convert_account_currency', {
    p_account_id: id,
    p_new_currency: 'COP',
    p_rate: 4000,
  });
  // This account is written after the conversion, so once its name is among the options the form
  // has been given the converted account too. Saving earlier could test the old rows.
  await openAccount({ name: 'Nueva' });
  await screen.findAllByText(/^Nueva/);
  press(/^(Guardar|Transferir)/);
  // The 100 was typed while Banco was in EUR. At 4000 it must be stored as 100 × 4000 = 400,000 on
  // the same account. A transfer stores a second row as well, hence "contain".
  await expect
    .poll(() => stored('account_id, amount::float', table))
    .toContainEqual({ account_id: id, amount: 400_000 });
});

test('a transfer leaves the account on the screen, and its emptied destination stays empty', async () => {
  const ids: string[] = [];
  for (const name of ['Efectivo', 'Banco', 'Ahorro']) ids.push((await openAccount({ name })).id);
  await show((accounts) => (
    <TransferEditor accounts={accounts} activeAccountId={ids[1]} onClose={close} />
  ));
  const [from, to] = [/^Desde/, /^Hacia/].map((label) =>
    screen.getByLabelText<HTMLSelectElement>(label),
  );
  const chosen = () => [from, to].map((select) => select?.selectedOptions[0]?.text);
  expect(chosen()).toEqual(['Banco (USD)', 'Ahorro (USD)']);
  // Position 0 is Ahorro, the destination until now. One account can't be both sides, so the
  // destination is emptied, and choosing Efectivo next must not fill it again.
  fill(/^Desde/, '0');
  expect(chosen()).toEqual(['Ahorro (USD)', '']);
  fill(/^Desde/, '2');
  expect(chosen()).toEqual(['Efectivo (USD)', '']);
});

// The account opens with 100.50 and spends 3 × 10.01, which leaves 70.47. At 0.333 the opening and
// the expenses are rounded one by one: 33.47 − 3 × 3.33 = 23.48, where converting 70.47 in one go
// would give 23.47.
test.each([
  ['as it is', undefined, '70,47', 200],
  ['in another currency', 'EUR', '23,48', 200],
])('a typed "Saldo Actual" is what the account holds, %s', async (_, currency, shown, held) => {
  localStorage.setItem(
    'corvelle_exchange_rates_usd',
    JSON.stringify({ timestamp: Date.now(), rates: { eur: 0.333 } }),
  );
  const account = await openAccount({ balance: 100.5 });
  const spend = (amount: number) =>
    write(useCreateTransaction)({ type: 'expense', title: 'Pan', amount, account_id: account.id });
  for (let n = 0; n < 3; n++) await spend(10.01);
  const listed = mount(useFinanceTransactions).result;
  // The form works out its figure from the rows it is given, so all three must be listed before it
  // is shown.
  await vi.waitFor(() => expect(listed.current.data).toHaveLength(3));
  await show((_accounts, transactions) => (
    <AccountEditor
      account={account}
      transactions={transactions}
      onCreated={() => {}}
      onClose={close}
    />
  ));
  // The select goes by position; without a currency this is -1 and stays unused.
  const place = supportedCurrencies.findIndex(({ code }) => code === currency);
  if (currency) fill(/^Divisa/, String(place));
  const field = screen.getByLabelText<HTMLInputElement>('Saldo Actual');
  await vi.waitFor(() => expect([field.disabled, field.value]).toEqual([false, shown]));
  fill(/^Saldo/, '200');

  // As from another device, while the form is open.
  await spend(5);
  // The late expense counts too: unconverted, the opening balance must become 200 + 30.03 + 5 =
  // 235.03 for the account to hold 200.
  await vi.waitFor(() => expect(listed.current.data).toHaveLength(4));
  press(/^Editar/);
  await expect
    .poll(() =>
      stored(
        `(balance - (select sum(amount) from finance_transactions where account_id = finance_accounts.id))::float as held`,
        'finance_accounts',
      ),
    )
    .toEqual([{ held }]);
});

test('a recorded payment shows the rule that has recorded it, and changes or ends it', async () => {
  const { id: account_id } = await openAccount({});
  const rule = await write(useCreateRecurringTransaction)({
    ...{ account_id, category_id: null, title: 'Luz', amount: 20, type: 'expense' },
    ...{ frequency: 'daily', start_date: '2026-03-01', end_date: '2026-12-31' },
  });
  // Months count from 0, so this is 2 March, and a daily rule that starts on 1 March has two
  // payments due.
  await runDueRecurringTransactions(user.id, new Date(2026, 2, 2));
  const listed = mount(useFinanceTransactions).result;
  await vi.waitFor(() => expect(listed.current.data).toHaveLength(2));
  const [latest, first] = listed.current.data as [FinanceTransaction, FinanceTransaction];
  // Opens a payment afresh. It is looked up by id in the query cache, as latest and first keep the
  // values from before the edits.
  const edit = async ({ id }: FinanceTransaction) => {
    cleanup();
    const rows = queryClient.getQueryData<FinanceTransaction[]>(['finance_transactions']) ?? [];
    const transaction = rows.find((row) => row.id === id) as FinanceTransaction;
    await show((accounts) => (
      <TransactionEditor
        {...{ transaction, accounts, categories: [], activeAccountId: account_id, onClose: close }}
      />
    ));
    return screen.findByRole<HTMLInputElement>('switch', { name: 'Transacción recurrente' });
  };
  const storedRules = () =>
    stored('amount::float, frequency, end_date::text as until', 'finance_recurring_transactions');

  expect((await edit(latest)).getAttribute('aria-checked')).toBe('true');
  expect(screen.getByLabelText<HTMLInputElement>('Diaria').checked).toBe(true);
  fill(/^Cantidad/, '30');
  fireEvent.click(screen.getByLabelText('Semanal'));
  press(/^Guardar/);
  // The new frequency goes to the rule, while the 30 belongs to this one payment: the rule keeps
  // its 20 and its end date.
  const changed = { amount: 20, frequency: 'weekly', until: '2026-12-31' };
  await expect.poll(storedRules).toEqual([changed]);

  await edit(first);
  fill(/^Cantidad/, '25');
  press(/^Guardar/);
  await expect
    .poll(() => stored('amount::float', 'finance_transactions', 'amount'))
    .toEqual([{ amount: 25 }, { amount: 30 }]);
  expect(await storedRules()).toEqual([changed]);

  // A stopped rule shows as switched off. Switching it on leaves a single rule with the payment's
  // 30, monthly and without an end.
  await write(useUpdateRecurringTransaction)({ id: rule.id, is_active: false });
  const toggle = await edit(latest);
  await expect.poll(() => toggle.getAttribute('aria-checked')).toBe('false');
  fireEvent.click(toggle);
  press(/^Guardar/);
  await expect.poll(storedRules).toEqual([{ amount: 30, frequency: 'monthly', until: null }]);

  const restarted = await edit(latest);
  await expect.poll(() => restarted.getAttribute('aria-checked')).toBe('true');
  fireEvent.click(restarted);
  press(/^Guardar/);
  // Switching off from the form leaves no rule in the table, unlike is_active: false above, which
  // keeps the row.
  await expect.poll(storedRules).toEqual([]);
  const last = await edit(latest);
  await expect.poll(() => last.getAttribute('aria-checked')).toBe('false');
});
