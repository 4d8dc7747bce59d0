/*
 * Checks the finance rules with fixed days for today, so no result depends on the clock. `row` and
 * `rule` build partial records that are cast to the full type, so a field that neither they nor a
 * test sets is undefined. The tests of a changed rule lay the result of `nextAfterChanges` over
 * the old rule, since it returns just the fields to store, and some then run `dueOccurrences` on
 * that to see what is really recorded.
 */
import { expect, test } from 'vitest';
import type { FinanceAccount } from '../data/accounts';
import type { FinanceCategory } from '../data/categories';
import type { RecurringRule } from '../data/recurring';
import type { FinanceTransaction } from '../data/transactions';
import { buildTransactionsCsv } from './csv';
import { filterTransactions, newestFirst } from './list';
import { accountTotals, readAmount } from './money';
import { monthFigures } from './month';
import {
  advanceRecurrenceDate,
  dueOccurrences,
  type Frequency,
  isRunning,
  nextAfterChanges,
} from './recurrence';

/**
 * The 0.1 counts in the balance of the totals test, and a limit of 0 means none.
 */
const account = { id: 'cash', balance: 0.1, budget_limit: 0 } as FinanceAccount;

const row = (fields: Partial<FinanceTransaction>) =>
  ({
    id: 'row',
    account_id: 'cash',
    amount: 10,
    type: 'expense',
    title: 'Pan',
    description: null,
    date: '2026-03-05',
    category_id: null,
    transfer_id: null,
    created_at: '2026-03-05T10:00:00+00:00',
    ...fields,
  }) as FinanceTransaction;

// Without a fourth argument the day itself sets the day of the month: February 28th leads to March
// 28th, not 31st. An interval of 0 or undefined counts as 1.
test.each<[string, Frequency, number | undefined, string]>([
  ['2026-01-31', 'monthly', 1, '2026-02-28'],
  ['2028-01-31', 'monthly', undefined, '2028-02-29'],
  ['2026-02-28', 'monthly', 1, '2026-03-28'],
  ['2025-11-30', 'monthly', 3, '2026-02-28'],
  ['2028-02-29', 'yearly', 1, '2029-02-28'],
  ['2026-12-30', 'weekly', 2, '2027-01-13'],
  ['2026-03-28', 'daily', 0, '2026-03-29'],
])('after %s comes, %s by %s, %s', (day, frequency, interval, next) => {
  expect(advanceRecurrenceDate(day, frequency, interval)).toBe(next);
});

// The month comes from the previous payment and the day from the start. So a payment on January
// 5th of a rule from the 20th is followed by February 20th, and one from February 29th returns to
// the 29th in the next leap year.
test.each<[string, Frequency, string, string[]]>([
  ['2026-01-31', 'monthly', '2026-05-31', ['01-31', '02-28', '03-31', '04-30', '05-31']],
  // Earlier releases left the next payment where it was when the start or the frequency changed.
  ['2026-01-20', 'monthly', '2026-03-31', ['01-05', '02-20', '03-20']],
  ['2026-01-05', 'yearly', '2028-10-01', ['08-05', '08-05', '08-05']],
  ['2028-02-29', 'yearly', '2032-02-29', ['02-29', '02-28', '02-28', '02-28', '02-29']],
])('a rule from %s, %s until %s', (start_date, frequency, today, days) => {
  // The first expected day is also input: in the start's year, it is the rule's next payment.
  const next_run_date = `${start_date.slice(0, 4)}-${days[0]}`;
  const { occurrences } = dueOccurrences(rule({ start_date, next_run_date, frequency }), today);
  expect(occurrences.map(({ date }) => date.slice(5))).toEqual(days);
});

/**
 * The table of due payments further down calls this while the module loads, so it has to stand
 * above that table. The id needs the shape of a UUID, as the ids of occurrences are cut from it by
 * position.
 */
const rule = (fields: Partial<RecurringRule>) =>
  ({
    id: '6b7f44cd-e649-4a39-ae02-51015ab3894e',
    type: 'expense',
    amount: 20,
    frequency: 'daily',
    interval_count: 1,
    start_date: '2026-03-05',
    next_run_date: '2026-03-05',
    end_date: null,
    ...fields,
  }) as RecurringRule;

/** Paid on the last day of each month, next in March. */
const luz = rule({
  ...{ frequency: 'monthly', is_active: true },
  ...{ start_date: '2026-01-31', next_run_date: '2026-03-31', next_execution_date: '2026-03-31' },
});
/**
 * A rule on this account isn't running, even with its own `is_active` true.
 */
const closed = { currency: 'USD', is_active: false };

// Each case gives the rule's fields, the changes, the days already recorded and the expected
// payment. A start on January 5th steps over February 5th and March 5th, both before today, to
// April 5th. Weekly steps from January 31st reach March 14th. With the open account, the payments
// missed since November are skipped.
test.each<[string, Partial<RecurringRule>, Partial<RecurringRule>, string[], string]>([
  ['another payday', {}, { start_date: '2026-01-05' }, [], '2026-04-05'],
  ['a start ahead', {}, { start_date: '2026-05-09' }, [], '2026-05-09'],
  ['a start today', {}, { start_date: '2026-03-10' }, [], '2026-03-10'],
  ['a start that is paid', {}, { start_date: '2026-03-10' }, ['2026-03-10'], '2026-04-10'],
  ['another frequency', {}, { frequency: 'weekly' }, [], '2026-03-14'],
  ['a price', {}, { amount: 30 }, [], '2026-03-31'],
  ['a later end', { end_date: '2026-06-01' }, { end_date: null }, [], '2026-03-31'],
  ['no end any more', { end_date: '2026-03-09' }, { end_date: null }, [], '2026-03-31'],
  [
    'another payday before its end',
    { end_date: '2026-03-30' },
    { start_date: '2026-01-20' },
    [],
    '2026-03-20',
  ],
  [
    'another frequency before its end',
    { end_date: '2026-03-30' },
    { frequency: 'weekly' },
    [],
    '2026-03-14',
  ],
  [
    'another payday after its end',
    { end_date: '2026-03-09' },
    { start_date: '2026-01-20' },
    [],
    '2026-03-31',
  ],
  [
    'an open account',
    { account: closed, next_run_date: '2025-11-30', next_execution_date: '2025-11-30' },
    { account_id: 'bank' },
    [],
    '2026-03-31',
  ],
])('on March 10th %s leads to the next payment', (_name, fields, changes, recorded, next) => {
  const before = { ...luz, ...fields };
  // The changes themselves are left out, so an empty result shows as the old days.
  const after = { ...before, ...nextAfterChanges(before, changes, '2026-03-10', recorded) };
  // A moved payment has its `next_execution_date` cleared, which passes here; one that is kept
  // must equal the expected day.
  expect([after.next_run_date, after.next_execution_date ?? next]).toEqual([next, next]);
});

test.each<[Partial<RecurringRule>, string]>([
  [{ start_date: '2026-01-05' }, '2026-04-05'],
  [{ start_date: '2026-05-09' }, '2026-05-09'],
  [{ frequency: 'weekly' }, '2026-03-14'],
])('with %o, what was due on February 28th stays due, and next comes %s', (changes, next) => {
  // Just one payment is due: the one after February 28th falls on March 31st, past today. So
  // `next_run_date` stays, and the new day goes into `next_execution_date`, from which the run
  // continues.
  const due = { ...luz, next_run_date: '2026-02-28', next_execution_date: '2026-02-28' };
  const after = { ...due, ...changes, ...nextAfterChanges(due, changes, '2026-03-10', []) };
  expect(dueOccurrences(after, '2026-03-11')).toMatchObject({
    occurrences: [{ date: '2026-02-28' }],
    next,
  });
});

// With December 31st, January 31st and February 28th due, the change leaves the stored days alone.
// The run then records December 31st and goes on by the new start: January 5th, February 5th and
// March 5th, four in all.
test('of several due payments none is lost when the start is moved', () => {
  const due = { ...luz, next_run_date: '2025-12-31', next_execution_date: '2025-12-31' };
  const changes = { start_date: '2026-01-05' };
  const after = { ...due, ...changes, ...nextAfterChanges(due, changes, '2026-03-10', []) };
  expect(dueOccurrences(after, '2026-03-10').occurrences).toHaveLength(4);
});

// An end today still lets the rule run; one that passed yesterday doesn't. Undefined means that
// the result doesn't touch `is_active`: without a new end, the old one from December keeps the
// rule ended.
test.each<[Partial<RecurringRule>, boolean | undefined]>([
  [{ end_date: null }, true],
  [{ end_date: '2026-03-10' }, true],
  // What it has missed isn't recorded.
  [{ end_date: '2026-03-09' }, false],
  [{ start_date: '2026-05-05', amount: 30, account_id: 'bank' }, undefined],
])('an ended rule runs again with %o: %s', (changes, is_active) => {
  const ended = { ...luz, is_active: false, end_date: '2025-12-31', next_run_date: '2025-11-30' };
  expect(nextAfterChanges(ended, changes, '2026-03-10', []).is_active).toBe(is_active);
});

/**
 * In cents, enough for two payments of 20.
 */
const budget = { left: 4000, counted: new Set<string>() };

// The columns after the rule are the budget, the number of payments, the next day and whether the
// rule has ended by then. Daily payments from February 4th stop at the cap of 24, on the 27th, so
// the 28th is next. A payment that uses up the budget exactly still passes; the third finds 0
// left. An income ignores the budget.
test.each([
  ['a month away', rule({ next_run_date: '2026-02-04' }), undefined, 24, '2026-02-28', false],
  ['the last day', rule({ end_date: '2026-03-05' }), undefined, 1, '2026-03-06', true],
  [
    'an end before the next run',
    rule({ end_date: '2026-03-01' }),
    undefined,
    0,
    '2026-03-05',
    true,
  ],
  ['a budget for two', rule({ next_run_date: '2026-03-04' }), budget, 2, '2026-03-06', false],
  [
    'a budget for two of three',
    rule({ next_run_date: '2026-03-03' }),
    budget,
    2,
    '2026-03-05',
    false,
  ],
  ['an income', rule({ type: 'income', amount: 99 }), budget, 1, '2026-03-06', false],
])('due on March 5th: %s', (_name, due, left, count, next, hasEnded) => {
  const plan = dueOccurrences(due, '2026-03-05', left);
  // A next day that isn't past today can also come from the cap or the rule's end, so it means a
  // spent budget just where one was given.
  expect(plan).toMatchObject({ next, isOverBudget: next <= '2026-03-05' && !!left });
  expect(isRunning({ ...due, is_active: true, next_run_date: next })).toBe(!hasEnded);
  expect(plan.occurrences).toHaveLength(count);
});

test('an occurrence that the month has counted already passes the budget again', () => {
  // The id depends on the rule and the day alone, so the second run arrives at the same one and
  // skips the check of the cost, even with nothing left.
  const [first] = dueOccurrences(rule({}), '2026-03-05').occurrences;
  const spent = { left: 0, counted: new Set([first?.id ?? '']) };
  expect(dueOccurrences(rule({}), '2026-03-05', spent).isOverBudget).toBe(false);
});

test('sums of cents don’t drift, and each account has its own', () => {
  const rows = [
    row({ amount: 0.2, type: 'income' }),
    row({ amount: 0.3, account_id: 'bank' }),
    ...Array.from({ length: 10 }, () => row({ amount: 0.1 })),
  ];
  // In cents: 10 + 20 - 100 = -70. Adding 0.1 ten times as fractions would give
  // 0.9999999999999999. The row of the other account counts nowhere.
  expect(accountTotals([account], rows).get('cash')).toEqual({
    incomes: 0.2,
    expenses: 1,
    balance: -0.7,
  });
});

test('a row entered without a connection takes its place in the list', () => {
  // Created last but dated first: the date decides before the time of creation.
  const old = row({ id: 'old', date: '2026-01-01', created_at: '2026-03-09T10:00:00Z' });
  const list = [row({ id: 'new' }), row({ id: 'middle', date: '2026-02-01' })];
  expect(newestFirst([old, ...list]).map(({ id }) => id)).toEqual(['new', 'middle', 'old']);
  // `toBe` compares identity: a sorted list must come back as the same array, not as a copy.
  expect(newestFirst(list)).toBe(list);
});

// A comma groups digits and is no decimal sign, so "1,5" reads as 15.
test.each([
  ['2,000.75', 2000.75],
  ['1,5', 15],
  ['-3', 3],
  ['', 0],
  ['.', 0],
])('the amount "%s" is %s', (text, amount) => expect(readAmount(text)).toBe(amount));

test('the month leaves transfers out of the breakdown, not out of the sums', () => {
  const food = { id: 'food', name: 'Comida' } as FinanceCategory;
  const rows = [
    row({ amount: 30 }),
    row({ amount: 20, category_id: 'food' }),
    row({ amount: 10, transfer_id: 'move' }),
    row({ amount: 99, date: '2026-02-28' }),
  ];
  // The limit is in whole units and the expenses are summed in cents, so their quotient is already
  // a percentage: 6000 / 50 = 120, capped at 100.
  const figures = (limit: number, list = rows) =>
    monthFigures(list, {
      account: { ...account, budget_limit: limit },
      categories: [food],
      today: '2026-03-31',
      // Differs from the stored fallback, "Otros Gastos", so that a mix-up of the two names would
      // show.
      nameOf: (category) => category?.name ?? 'Otro',
    });
  // The transfer counts in the sums and in the highest category, (30 + 10) of 60 or 67 %, but the
  // breakdown keeps 30. February's 99 is in neither.
  expect(figures(50)).toMatchObject({
    expenses: 60,
    savings: -60,
    budgetPercent: 100,
    highestCategory: 'Otros Gastos',
    highestPercent: 67,
    breakdown: [
      { name: 'Otro', amount: 30 },
      { name: 'Comida', amount: 20 },
    ],
  });
  // With no transactions and no limit, both percentages fall back to 50.
  expect(figures(0, [])).toMatchObject({ incomePercent: 50, budgetPercent: 50, breakdown: [] });
});

test('filters narrow the list down one after another', () => {
  const rows = [
    row({ id: 'a', title: 'Café' }),
    row({ id: 'b', description: 'con café', category_id: 'food' }),
    row({ id: 'c', type: 'income' }),
    row({ id: 'd', account_id: 'bank' }),
    row({ id: 'e', date: '2026-04-01' }),
  ];
  const ids = (filter: object) =>
    filterTransactions(rows, { accountId: 'cash', kind: 'all', ...filter })
      .map(({ id }) => id)
      .join('');
  expect(ids({})).toBe('abce');
  expect(ids({ period: '2026-03', kind: 'expenses' })).toBe('ab');
  // Spaces around the search and its case don't matter, and it looks in the title and the
  // description.
  expect(ids({ search: ' CAFÉ ' })).toBe('ab');
  expect(ids({ search: 'café', kind: 'food' })).toBe('b');
});

test('a spreadsheet gets local dates and amounts, and quotes only where they are needed', () => {
  const rows = [
    row({ id: '1', amount: 1500.5, title: 'Pan, "bueno"', category_id: 'food' }),
    row({ id: '2', amount: 12345.678, type: 'income', account_id: 'gone', title: 'a\rb' }),
  ];
  const names = [{ id: 'cash', name: 'Efectivo' }];
  // Spanish amounts have a decimal comma and so need quotes; thousands are grouped from five
  // digits on. The unknown account leaves an empty cell, and a lone carriage return isn't quoted.
  expect(buildTransactionsCsv(rows, names, [{ id: 'food', name: 'Comida' }])).toBe(
    [
      'Fecha,Tipo,Monto,Cuenta,Categoría,Concepto,Nota,ID',
      '5/3/2026,Gasto,"1500,50",Efectivo,Comida,"Pan, ""bueno""",,1',
      '5/3/2026,Ingreso,"12.345,68",,,a\rb,,2',
    ].join('\n'),
  );
});
