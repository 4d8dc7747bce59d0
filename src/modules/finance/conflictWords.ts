/*
 * Tells which text names each column of three finance tables when a conflict is put into words. A
 * plain string is the key of the column's name; a pair adds how its value is worded, such as a
 * table of keys or a function.
 */
import type { ConflictWords } from '@/core/offline/names';
import { storedLanguage, type Translate } from '@/core/texts';
import { translateCategoryName } from '@/core/texts/categoryNames';
import { frequencyTexts } from './rules/recurrence';

/**
 * The columns that transactions and recurring rules share. `as const` keeps the pairs as tuples.
 * The category function reads the stored language on each call, so it follows a change of
 * language.
 */
const both = {
  type: [
    'transactionDetails.type',
    { income: 'recurringTransactionModal.income', expense: 'recurringTransactionModal.expense' },
  ],
  title: 'transactionModal.concept',
  amount: 'transactionModal.amount',
  account_id: 'finance.account',
  category_id: [
    'transactionModal.category',
    (_t: Translate, name: string) => translateCategoryName(name, storedLanguage()),
  ],
} as const;

export default {
  finance_transactions: {
    ...both,
    date: 'transactionModal.date',
    description: 'transactionModal.note',
  },
  finance_recurring_transactions: {
    ...both,
    frequency: ['financeForms.rule.frequency', frequencyTexts],
    reminder_days: 'financeForms.rule.reminder',
    start_date: 'financeForms.rule.startDate',
    end_date: 'financeForms.rule.endDate',
  },
  finance_accounts: {
    name: 'addAccountModal.accountName',
    balance: 'financeOnboarding.initialBalance',
    savings_goal: 'addAccountModal.savingsGoal',
    savings_goal_name: 'addAccountModal.savingsGoalName',
    budget_limit: 'finance.budgetLimit',
  },
} satisfies ConflictWords;
