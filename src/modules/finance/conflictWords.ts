import type { ConflictWords } from '@/core/offline/names';
import { storedLanguage, type Translate } from '@/core/texts';
import { translateCategoryName } from '@/core/texts/categoryNames';
import { frequencyTexts } from './rules/recurrence';

const both = {
  type: {
    income: 'recurringTransactionModal.income',
    expense: 'recurringTransactionModal.expense',
  },
  category_id: (_t: Translate, name: string) => translateCategoryName(name, storedLanguage()),
} as const;

export default {
  finance_transactions: both,
  finance_recurring_transactions: { ...both, frequency: frequencyTexts },
} satisfies ConflictWords;
