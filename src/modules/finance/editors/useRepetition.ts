import { useRecurringTransactions } from '../data/recurring';
import type { FinanceTransaction } from '../data/transactions';
import { type Frequency, isRunning, rulesBehind } from '../rules/recurrence';

export interface Repetition {
  repeats: boolean;
  frequency: Frequency;
  /** Empty for no end. */
  until: string;
}

/** How a transaction repeats: what the form has chosen, and for the rest the rule behind a stored transaction. */
export function useRepetition(
  transaction: FinanceTransaction | undefined,
  draft: Partial<Repetition> & { date: string },
) {
  const listed = useRecurringTransactions(transaction !== undefined).data;
  const rules = transaction ? listed && rulesBehind(transaction.id, listed) : [];
  const rule = rules?.find(isRunning);
  const ownFrequency = rule?.frequency as Frequency | undefined;
  const value: Repetition = {
    repeats: draft.repeats ?? rule !== undefined,
    frequency: draft.frequency ?? ownFrequency ?? 'monthly',
    until: draft.until ?? rule?.end_date ?? '',
  };
  const start = rule?.start_date ?? draft.date;
  const endsBeforeStart = value.repeats && value.until !== '' && value.until < start;
  /** `rules` is undefined until they are known. */
  return { rules, value, start, ownFrequency, endsBeforeStart };
}
