/*
 * Measures the finance page with one account and 10,000 transactions, by filtering them and
 * opening one.
 */
import type { Bench } from '@tests/bench';

export default {
  preferences: { finance_onboarding: true },
  // In SQL n / 6 is integer division, so about six rows share a day and the last lies 1666 days
  // back. Every fifth row is income, which leaves 8000 expenses.
  seed: ({ user, sql }) =>
    sql(
      `with account as (
         insert into public.finance_accounts (user_id, name) values ($1, 'Diario') returning id
       )
       insert into public.finance_transactions (user_id, account_id, type, amount, title, date)
       select $1, account.id, case when n % 5 = 0 then 'income' else 'expense' end, 1 + n % 90,
         'Movimiento ' || n, current_date - n / 6
       from account, generate_series(1, 10000) n`,
      [user.id],
    ),
  rows: [
    {
      name: 'finance, 10,000 transactions',
      path: '/finance',
      content: (page) => page.getByText(/^Movimiento \d/),
      async interact(page) {
        await page.getByRole('button', { name: 'Gastos', exact: true }).click();
        // Typed key by key, so the search gets each intermediate text.
        await page.getByRole('textbox').pressSequentially('miento 12');
        await page
          .getByRole('button', { name: /^Movimiento 12/ })
          .first()
          .click();
        await page.getByRole('dialog').waitFor();
      },
    },
  ],
} satisfies Bench;
