import { addDays, addMonths, type DayKey, parseDay, toDayKey } from '@/core/dates';
import type { TextKey } from '@/core/texts';
import type { RecurringRule } from '../data/recurring';
import { toCents } from './money';

export type Frequency = 'daily' | 'weekly' | 'monthly' | 'yearly';

export const frequencyTexts = {
  daily: 'recurringTransactionModal.frequencyDaily',
  weekly: 'recurringTransactionModal.frequencyWeekly',
  monthly: 'recurringTransactionModal.frequencyMonthly',
  yearly: 'recurringTransactionModal.frequencyYearly',
} as const satisfies Record<Frequency, TextKey>;

/** Caps one run after a long absence; the next run continues from there. */
export const MOST_AT_ONCE = 24;

/**
 * The next occurrence. The day of the month is that of `first`, the rule's start, and a month without it takes its
 * last one: January 31st, February 28th, March 31st.
 */
export function advanceRecurrenceDate(
  day: DayKey,
  frequency: string,
  interval = 1,
  first = day,
): DayKey {
  const date = parseDay(day);
  if (!date) return day;
  const steps = Math.max(1, interval || 1);
  if (frequency === 'daily') return toDayKey(addDays(date, steps));
  if (frequency === 'weekly') return toDayKey(addDays(date, 7 * steps));
  const dayOfMonth = Number(first.slice(8));
  if (frequency === 'monthly') return toDayKey(addMonths(date, steps, dayOfMonth));
  if (frequency === 'yearly') return toDayKey(addMonths(date, 12 * steps, dayOfMonth));
  return day;
}

export const dayAfter = (day: DayKey) => advanceRecurrenceDate(day, 'daily');

type Days = Pick<RecurringRule, 'start_date' | 'frequency' | 'interval_count'>;

const occurrenceAfter = (day: DayKey, { frequency, interval_count, start_date }: Days) =>
  advanceRecurrenceDate(day, frequency, interval_count, start_date);

/** The first occurrence from `day` on, the start included. */
export function firstOccurrence(days: Days, day: DayKey): DayKey {
  const start = days.start_date;
  if (start >= day) return start;
  let next = occurrenceAfter(start, days);
  // A day that can't be read doesn't advance.
  while (next < day && next > start) next = occurrenceAfter(next, days);
  return next;
}

/**
 * The same id for the same rule and day on every device, so that the database holds an occurrence
 * once, whoever records it. UUID version 8 marks it as not random.
 */
const occurrenceId = (ruleId: string, day: DayKey) =>
  `${ruleId.slice(0, 14)}8${ruleId.slice(15, 28)}${day.replaceAll('-', '')}`;

/** One rule for each transaction, however often its switch is turned on. */
export const ruleIdOf = (transactionId: string) =>
  `${transactionId.slice(0, 14)}8${transactionId.slice(15)}`;

/** What the ids above have in common: those of a rule, of its payments, and of the transaction that it was made from. */
const commonPart = (id: string) => id.slice(0, 14) + id.slice(15, 28);

/** Whether a rule has recorded a transaction, or was made from it. */
export const isBehind = (ruleId: string, transactionId: string) =>
  commonPart(ruleId) === commonPart(transactionId);

/** The oldest first, as they are run. */
export const rulesBehind = (transactionId: string, newestFirst: readonly RecurringRule[]) =>
  newestFirst.filter(({ id }) => isBehind(id, transactionId)).reverse();

type Standing = Pick<RecurringRule, 'is_active' | 'end_date' | 'next_run_date' | 'account'>;

const hasEnded = ({ is_active, end_date, next_run_date }: Standing) =>
  !is_active || (end_date !== null && next_run_date > end_date);

/** Whether it will record anything. The database takes no payments for a deleted account. */
export const isRunning = (rule: Standing) => !hasEnded(rule) && rule.account?.is_active !== false;

/**
 * Whether a rule still waits for its first payment, as far as its days tell: they are all the same then. A run moves
 * one of them, and so does a change to a rule that has recorded something.
 */
export const isUntouched = (rule: RecurringRule) =>
  isRunning(rule) &&
  rule.next_run_date === rule.start_date &&
  rule.next_execution_date === rule.next_run_date;

/**
 * What these changes do to the next payment: it is the first of the new days from today on that isn't `recorded`.
 * What is due stays due, and that day comes after it. What was missed while the rule had ended or its account was
 * deleted isn't made up for: a new end that has passed leaves the rule ended.
 */
export function nextAfterChanges(
  rule: RecurringRule,
  changes: Partial<RecurringRule>,
  today: DayKey,
  recorded: readonly DayKey[],
): Partial<RecurringRule> {
  const { start_date, frequency, account_id, end_date } = changes;
  const days = { ...rule, ...changes };
  const isMoved = start_date || frequency;
  if (hasEnded(rule)) {
    const isOver = days.end_date !== null && days.end_date < today;
    if (isOver) return end_date ? { is_active: false } : {};
    // The database switches off a rule whose amount it couldn't convert.
    if (end_date === undefined && !(isMoved && rule.is_active)) return {};
  } else if (!isMoved && (!account_id || isRunning(rule))) return {};

  const first = firstOccurrence(days, today);
  const next = recorded.includes(first) ? occurrenceAfter(first, days) : first;
  if (isRunning(rule) && rule.next_run_date <= today) {
    // Several due ones follow a new start one by one, so that none is lost.
    const isLast = occurrenceAfter(rule.next_run_date, rule) > today;
    if (!frequency && !isLast) return {};
    // With the day that is due, in case a run has just stored a later one.
    return { next_run_date: rule.next_run_date, next_execution_date: next };
  }
  return {
    next_run_date: next,
    // The next day would make it look like a rule that waits for its first payment.
    next_execution_date: null,
    ...(end_date !== undefined && { is_active: true }),
  };
}

/** This month's budget of an account with a strict limit. */
export interface StrictBudget {
  /** In cents; below 0 once manual entries have exceeded it. */
  left: number;
  /** The ids of this month's expenses, which `left` has counted already. */
  counted: ReadonlySet<string>;
}

export interface Occurrence {
  id: string;
  date: DayKey;
}

interface DueOccurrences {
  occurrences: Occurrence[];
  /** The first one still to come, or the one that the budget holds back. */
  next: DayKey;
  isOverBudget: boolean;
}

/** What a rule has to record up to today. */
export function dueOccurrences(
  rule: RecurringRule,
  today: DayKey,
  budget?: StrictBudget,
): DueOccurrences {
  const isPastEnd = (day: DayKey) => rule.end_date !== null && day > rule.end_date;
  const cost = toCents(rule.amount);
  const occurrences: Occurrence[] = [];
  let left = rule.type === 'expense' && budget ? budget.left : Number.POSITIVE_INFINITY;
  let next = rule.next_run_date;
  while (next <= today && !isPastEnd(next) && occurrences.length < MOST_AT_ONCE) {
    const id = occurrenceId(rule.id, next);
    if (!budget?.counted.has(id)) {
      if (cost > left) return { occurrences, next, isOverBudget: true };
      if (isSameMonth(next, today)) left -= cost;
    }
    occurrences.push({ id, date: next });
    // Later than the first one where the rule's days were changed while that was due.
    const { next_execution_date: following } = rule;
    next = following && following > next ? following : occurrenceAfter(next, rule);
  }
  return { occurrences, next, isOverBudget: false };
}

export const isSameMonth = (one: DayKey, other: DayKey) => one.slice(0, 7) === other.slice(0, 7);
