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
 * The next occurrence. A month without the day takes its last one, and `first`, the rule's start, brings
 * the day back: January 31st, February 28th, March 31st.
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
  const isMonthEnd = addDays(date, 1).getDate() === 1;
  const dayOfMonth = Math.max(date.getDate(), isMonthEnd ? Number(first.slice(8)) : 0);
  if (frequency === 'monthly') return toDayKey(addMonths(date, steps, dayOfMonth));
  if (frequency === 'yearly') return toDayKey(addMonths(date, 12 * steps, dayOfMonth));
  return day;
}

/** The first occurrence later than `day`, of what began on `first`. */
export function nextOccurrence(first: DayKey, frequency: Frequency, day: DayKey): DayKey {
  let next = advanceRecurrenceDate(first, frequency);
  // A day that can't be read doesn't advance.
  while (next <= day && next > first) next = advanceRecurrenceDate(next, frequency, 1, first);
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

/** The rules that have recorded a transaction, or were made from it: the oldest first, as they are run. */
export const rulesBehind = (transactionId: string, newestFirst: readonly RecurringRule[]) =>
  newestFirst.filter(({ id }) => commonPart(id) === commonPart(transactionId)).reverse();

/** The database takes no payments for a deleted account. */
export const isRunning = ({ is_active, account }: RecurringRule) =>
  is_active && account?.is_active !== false;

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
  hasEnded: boolean;
}

/** What a rule has to record up to today. */
export function dueOccurrences(
  rule: RecurringRule,
  today: DayKey,
  budget?: StrictBudget,
): DueOccurrences {
  const hasEnded = (day: DayKey) => rule.end_date !== null && day > rule.end_date;
  const cost = toCents(rule.amount);
  const occurrences: Occurrence[] = [];
  let left = rule.type === 'expense' && budget ? budget.left : Number.POSITIVE_INFINITY;
  let next = rule.next_run_date;
  while (next <= today && !hasEnded(next) && occurrences.length < MOST_AT_ONCE) {
    const id = occurrenceId(rule.id, next);
    if (!budget?.counted.has(id)) {
      if (cost > left) return { occurrences, next, isOverBudget: true, hasEnded: false };
      if (isSameMonth(next, today)) left -= cost;
    }
    occurrences.push({ id, date: next });
    next = advanceRecurrenceDate(next, rule.frequency, rule.interval_count, rule.start_date);
  }
  return { occurrences, next, isOverBudget: false, hasEnded: hasEnded(next) };
}

export const isSameMonth = (one: DayKey, other: DayKey) => one.slice(0, 7) === other.slice(0, 7);
