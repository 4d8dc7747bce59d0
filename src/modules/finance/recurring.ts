/*
 * Reads and writes the user's recurring transaction rules. One query lists them, and three
 * mutations create, change and delete them, all sharing `LISTS` so that the list is reloaded
 * afterwards. The queries are limited to the user's id, and changes and deletions match on both
 * the rule's id and the user's.
 */
import { allRows, must, useUserMutation, useUserQuery } from '@/core/data';
import { db } from '@/core/database';
import type { Row } from '@/core/database.types';
import type { Frequency } from './recurrence';
import type { MoneyType } from './rules';

export type RecurringRule = Row<'finance_recurring_transactions'>;

/**
 * What a caller supplies for a new rule. The optional fields have defaults in `insertRule`; the
 * owner, the next dates and the active flag are not part of it.
 */
interface RuleDraft {
  account_id: string;
  category_id: string | null;
  title: string;
  description?: string | null;
  amount: number;
  type: MoneyType;
  frequency: Frequency;
  interval_count?: number;
  /** The day of the first occurrence. */
  start_date: string;
  end_date?: string | null;
  /** Days before a payment; -1 for no reminder, null for the general setting. */
  reminder_days?: number | null;
}

const LISTS = { refreshes: ['finance_recurring_transactions'] };

/** Ended ones included; newest first. */
export const useRecurringTransactions = () =>
  useUserQuery(['finance_recurring_transactions'], (userId) =>
    allRows(
      db
        .from('finance_recurring_transactions')
        .select('*')
        .eq('user_id', userId)
        .order('created_at', { ascending: false }),
    ),
  );

/**
 * The order of the fields matters. The defaults stand before the draft, so the draft can replace
 * them, and the fields after it can't be overridden by it. Both next dates begin at the start
 * date, which makes the first occurrence fall on that day itself. A key present with the value
 * undefined also replaces its default, so leave such a key out.
 */
export const insertRule = (userId: string, rule: RuleDraft) =>
  must(
    db
      .from('finance_recurring_transactions')
      .insert({
        description: null,
        interval_count: 1,
        end_date: null,
        reminder_days: null,
        ...rule,
        user_id: userId,
        next_run_date: rule.start_date,
        next_execution_date: rule.start_date,
        is_active: true,
      })
      .select()
      .single(),
  );

export const useCreateRecurringTransaction = () => useUserMutation(insertRule, LISTS);

/**
 * Only the fields given are written. `id` is split off to select the row and is not part of the
 * update, and `is_active` can be changed here although a draft doesn't have it.
 */
type RuleChanges = Partial<RuleDraft> & { id: string; is_active?: boolean };

/** A changed start leaves the next occurrence where it is. */
export const useUpdateRecurringTransaction = () =>
  useUserMutation(
    (userId, { id, ...changes }: RuleChanges) =>
      must(
        db
          .from('finance_recurring_transactions')
          .update(changes)
          .eq('id', id)
          .eq('user_id', userId)
          .select()
          .single(),
      ),
    LISTS,
  );

/** What it has recorded stays. */
export const useDeleteRecurringTransaction = () =>
  useUserMutation(
    (userId, id: string) =>
      must(db.from('finance_recurring_transactions').delete().eq('id', id).eq('user_id', userId)),
    LISTS,
  );
