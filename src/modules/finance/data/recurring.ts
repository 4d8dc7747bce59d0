import { useRef } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import {
  allRows,
  defineQuery,
  must,
  queryClient,
  refresh,
  useUserMutation,
  useUserQuery,
} from '@/core/data';
import { updateCachedRow } from '@/core/data/cachedRows';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { ownRows, type RowEdit } from '@/core/data/ownRows';
import { type DayKey, toDayKey } from '@/core/dates';
import { isNetworkError } from '@/core/offline';
import { drainQueue } from '@/core/offline/drainQueue';
import { markSeen } from '@/core/offline/operation';
import { useWhenSent } from '@/core/offline/useWhenSent';
import { type MoneyType, toCents } from '../rules/money';
import {
  dueOccurrences,
  type Frequency,
  isBehind,
  isRunning,
  isSameMonth,
  isUntouched,
  MOST_AT_ONCE,
  nextAfterChanges,
  type Occurrence,
  type StrictBudget,
} from '../rules/recurrence';
import { accountRows } from './accounts';
import { watchAmounts } from './lateAmounts';
import { notifyRecurringCreated, notifyRecurringSkipped } from './notices';

export interface RecurringRule extends Row<'finance_recurring_transactions'> {
  /** Also of a deleted account; missing while the row waits for a connection. */
  account?: { currency: string; is_active: boolean } | null;
}

interface RuleDraft {
  id?: string;
  account_id: string;
  category_id: string | null;
  title: string;
  description?: string | null;
  amount: number;
  /** The currency that the form showed. */
  entered_in?: string | null;
  type: MoneyType;
  frequency: Frequency;
  interval_count?: number;
  /** The day of the first occurrence. */
  start_date: string;
  /** Later than the start where the first occurrence is recorded already. */
  next_run_date?: string;
  end_date?: string | null;
  /** Days before a payment; -1 for no reminder, null for the general setting. */
  reminder_days?: number | null;
}

const ruleRows = ownRows<'finance_recurring_transactions', RecurringRule>(
  'finance_recurring_transactions',
  { columns: '*, account:finance_accounts(currency, is_active)' },
);

const rulesQuery = defineQuery(
  'finance_recurring_transactions',
  (userId) => ruleRows.list(userId, (query) => query.order('created_at', { ascending: false })),
  { dependsOn: ['finance_accounts'] },
);

const CHANGED = ['finance_transactions', 'finance_accounts', 'finance_recurring_transactions'];
const LISTS = { refreshes: ['finance_recurring_transactions'] };

/** Ended ones included; newest first. */
export const useRecurringTransactions = (enabled = true) => useUserQuery(rulesQuery(), { enabled });

const startedRule = (rule: RuleDraft) => ({
  description: null,
  interval_count: 1,
  end_date: null,
  reminder_days: null,
  next_run_date: rule.start_date,
  ...rule,
  next_execution_date: rule.next_run_date ?? rule.start_date,
  is_active: true,
});

export async function insertRule(userId: string, rule: RuleDraft) {
  const saved = await ruleRows.insertOnce(userId, startedRule(rule));
  watchAmounts(userId, [saved]);
  return saved;
}

type RuleEdit = RowEdit<'finance_recurring_transactions'>;

let latestEdit: RuleEdit | undefined;

async function storeEdit(userId: string, edit: RuleEdit) {
  latestEdit = edit;
  const saved = await ruleRows.update(userId, edit);
  // At once, since the next edit goes by these values. A late answer would put older ones into the list.
  if (edit === latestEdit) updateCachedRow('finance_recurring_transactions', saved);
  if (edit.entered_in) watchAmounts(userId, [saved]);
  return saved;
}

/** Starts a rule that had ended, with new values. */
export const restartRule = (userId: string, stopped: RecurringRule, rule: RuleDraft) =>
  storeEdit(userId, { ...startedRule(rule), id: stopped.id, seen: stopped });

export function updateRule(userId: string, edit: RuleEdit) {
  const { id, seen, ...changes } = edit;
  // A run or another tab may have moved the next payment since the form was opened.
  const rule = queryClient.getQueryData(rulesQuery().queryKey)?.find((row) => row.id === id);
  if (!rule) return storeEdit(userId, edit);
  const recorded = knownPayments()?.filter((payment) => isBehind(id, payment.id));
  const days = recorded?.map(({ date }) => date) ?? [];
  // The list may lack the payment that the rule was made from.
  if (rule.start_date < rule.next_run_date) days.push(rule.start_date);
  const mayHavePaid = runsUnderWay > 0 || rulesWithPayments.has(id);
  const isNew = recorded?.length === 0 && !mayHavePaid && isUntouched(rule);
  // Sent with another frequency as well, in case another device has just recorded the first payment.
  const first = changes.start_date ?? (changes.frequency && rule.start_date);
  const moved = isNew
    ? first && { next_run_date: first, next_execution_date: first }
    : nextAfterChanges(rule, changes, toDayKey(new Date()), days);
  const { next_run_date, next_execution_date, is_active } = rule;
  const next = { next_run_date, next_execution_date, is_active };
  return storeEdit(userId, { ...edit, ...moved, seen: seen && { ...seen, ...next } });
}

export const useCreateRecurringTransaction = () => useUserMutation(insertRule, LISTS);

export const useUpdateRecurringTransaction = () => useUserMutation(updateRule, LISTS);

/** The transactions that the rule has created stay. */
export const removeRule = ruleRows.remove;
export const useDeleteRecurringTransaction = () => useUserMutation(removeRule, LISTS);

/**
 * Records what has fallen due, once in each opening of the page. A run that had no connection, or had
 * to wait for the queue, is made up for when that changes.
 */
export function useRecurringRun(hasAccounts: boolean) {
  const hasRun = useRef(Promise.resolve(false));
  useWhenSent(() => {
    hasRun.current = hasRun.current.then((done) => done || tryToRun());
  }, hasAccounts);
}

let runsUnderWay = 0;

async function tryToRun() {
  runsUnderWay += 1;
  try {
    await runDueRecurringTransactions(getCurrentUserId());
    return true;
  } catch (error) {
    console.error('Error processing recurring transactions:', error);
    return false;
  } finally {
    runsUnderWay -= 1;
  }
}

/** The ids of rules for which this page has sent payments, which its list may not show yet. */
const rulesWithPayments = new Set<string>();

/**
 * Records what has fallen due since the last run, and returns the number of new transactions. Another
 * tab may be doing the same: each occurrence is stored, and counted, once.
 */
export async function runDueRecurringTransactions(userId: string, now = new Date()) {
  const today = toDayKey(now);
  // A rule may have been changed or deleted without a connection.
  await drainQueue('finance_', { isAutomatic: true });
  const due = await ruleRows.list(userId, (query) =>
    query.eq('is_active', true).lte('next_run_date', today).order('created_at'),
  );
  const rules = due.filter(isRunning);
  if (rules.length === 0) {
    if (await isListBehind(userId)) refresh(CHANGED);
    return 0;
  }
  const budgets = await strictBudgets(userId, today).catch(() => undefined);
  let recorded = 0;
  let lost: unknown;
  for (const rule of rules) {
    try {
      recorded += await record(rule, today, budgets?.get(rule.account_id));
    } catch (error) {
      console.error('Error creating recurring instance', rule.id, error);
      if (isNetworkError(error)) lost = error;
    }
  }
  // Also when another device was faster: this page's lists are from before its run.
  refresh(CHANGED);
  notifyRecurringCreated(recorded);
  // Payments without an answer may have arrived. When the connection is back, another run finds out.
  if (lost) throw lost;
  return recorded;
}

const knownPayments = () =>
  queryClient.getQueryData<{ id: string; date: DayKey }[]>(['finance_transactions']);

/** Another device may have recorded what was due since this page fetched its list. */
async function isListBehind(userId: string) {
  const known = knownPayments();
  if (!known) return false;
  const newest = await must(
    ownRows('finance_transactions')
      .select(userId, 'id')
      .order('created_at', { ascending: false })
      .limit(MOST_AT_ONCE),
  );
  return newest.some(({ id }) => !known.some((row) => row.id === id));
}

async function record(rule: RecurringRule, today: DayKey, budget: StrictBudget | undefined) {
  const { occurrences, next, isOverBudget } = dueOccurrences(rule, today, budget);
  const added = await insertMissing(rule, occurrences);
  if (budget && rule.type === 'expense') {
    // Also those that another run has just recorded.
    const uncounted = occurrences.filter(
      ({ id, date }) => isSameMonth(date, today) && !budget.counted.has(id),
    );
    budget.left -= toCents(rule.amount) * uncounted.length;
  }
  if (isOverBudget) notifyRecurringSkipped(rule.title);

  const { frequency, start_date } = rule;
  // The next run would book several payments again on the days of a new start.
  const days = occurrences.length > 1 ? { frequency } : { frequency, start_date };
  if (next !== rule.next_run_date) await advance(rule, next, days);
  return added.length;
}

/** Another device may have recorded some of them: only the new ones come back. */
async function insertMissing(rule: RecurringRule, occurrences: Occurrence[]) {
  if (occurrences.length === 0) return [];
  rulesWithPayments.add(rule.id);
  const { user_id, account_id, category_id, amount, type, title, description } = rule;
  const common = { user_id, account_id, category_id, amount, type, title, description };
  const rows = occurrences.map((occurrence) => ({ ...common, ...occurrence }));
  const insert = () =>
    must(
      db
        .from('finance_transactions')
        .upsert(rows, { onConflict: 'id', ignoreDuplicates: true })
        .select('id'),
    );
  // Perhaps only this one answer was lost.
  return insert().catch((error) => (isNetworkError(error) ? insert() : Promise.reject(error)));
}

/**
 * Stores the next day, unless an edit has changed what it follows from during the run. Then, as after a failure, the
 * next run finds the same occurrences already recorded, and goes on from there.
 */
async function advance(rule: RecurringRule, next_run_date: DayKey, days: Partial<RecurringRule>) {
  const changes = { next_run_date };
  markSeen(changes, rule);
  try {
    const request = db.from('finance_recurring_transactions').update(changes).eq('id', rule.id);
    const [saved] = await must(request.match(days).select());
    // At once, since an edit goes by the next day that is listed.
    if (saved) updateCachedRow('finance_recurring_transactions', saved);
  } catch (error) {
    console.warn('Error advancing recurring rule', rule.id, error);
  }
}

async function strictBudgets(userId: string, today: DayKey): Promise<Map<string, StrictBudget>> {
  const accounts = await allRows(
    accountRows.select(userId, 'id, budget_limit').eq('strict_limit', true).gt('budget_limit', 0),
  );
  if (accounts.length === 0) return new Map();
  const expenses = await allRows(
    ownRows('finance_transactions')
      .select(userId, 'id, account_id, amount')
      .eq('type', 'expense')
      .gte('date', `${today.slice(0, 7)}-01`)
      .lte('date', today),
  );
  return new Map(
    accounts.map(({ id, budget_limit }) => {
      const own = expenses.filter((expense) => expense.account_id === id);
      const spent = own.reduce((sum, { amount }) => sum + toCents(amount), 0);
      const counted = new Set(own.map((expense) => expense.id));
      return [id, { left: toCents(budget_limit) - spent, counted }];
    }),
  );
}
