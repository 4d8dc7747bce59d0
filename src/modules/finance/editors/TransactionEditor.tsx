import { useState } from 'react';
import { RequestError } from '@/core/data';
import { toDayKey } from '@/core/dates';
import { showToast } from '@/core/notices';
import { showError } from '@/core/notices/toast';
import { fetchText, useTranslation } from '@/core/texts';
import { translateCategoryName } from '@/core/texts/categoryNames';
import { OptionPicker } from '@/ui/OptionPicker';
import { SaveButton } from '@/ui/SaveButton';
import { Sheet } from '@/ui/Sheet';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import type { CloseSheet } from '@/ui/useSheet';
import type { FinanceAccount } from '../data/accounts';
import type { FinanceCategory } from '../data/categories';
import {
  type FinanceTransaction,
  useCreateTransaction,
  useUpdateTransaction,
} from '../data/transactions';
import { ReceiptPicker } from '../receipts/ReceiptPicker';
import { categoryIcon } from '../rules/categories';
import type { MoneyType } from '../rules/money';
import { AmountInput } from './AmountInput';
import { endsBeforeStart, RepeatFields } from './RepeatFields';
import { TypeSwitch } from './TypeSwitch';

interface TransactionEditorProps {
  /** The one to change; left out for a new one. */
  transaction?: FinanceTransaction;
  /** Of a new one. */
  type?: MoneyType;
  accounts: FinanceAccount[];
  categories: FinanceCategory[];
  activeAccountId: string | undefined;
  onClose: CloseSheet;
}

interface Draft {
  type: MoneyType;
  amount: number | null;
  title: string;
  description: string;
  date: string;
  /** Nothing chosen yet: the account and the category that are offered first. */
  account_id: string | undefined;
  category_id: string | null | undefined;
  receipts: File[];
  repeats: boolean;
  frequency: 'weekly' | 'monthly';
  until: string;
}

const newDraft = (stored: FinanceTransaction | undefined, type: MoneyType): Draft => ({
  type: stored?.type === 'income' ? 'income' : stored ? 'expense' : type,
  amount: stored?.amount ?? null,
  title: stored?.title ?? '',
  description: stored?.description ?? '',
  date: stored?.date ?? toDayKey(new Date()),
  account_id: stored?.account_id,
  category_id: stored?.category_id,
  receipts: [],
  repeats: false,
  frequency: 'monthly',
  until: '',
});

export function TransactionEditor({
  transaction,
  type = 'expense',
  accounts,
  categories,
  activeAccountId,
  onClose,
}: TransactionEditorProps) {
  const { t, language } = useTranslation();
  const create = useCreateTransaction();
  const update = useUpdateTransaction();
  const [draft, set, changes] = useDraft(() => newDraft(transaction, type));
  const [error, setError] = useState<string>();

  const accountId = draft.account_id ?? activeAccountId;
  // The amount in the form is in the currency of the moment it opened, whatever is refetched meanwhile.
  const [accountsAtStart] = useState(accounts);
  const account = [...accountsAtStart, ...accounts].find(({ id }) => id === accountId);
  const currency = (account ?? transaction?.account)?.currency;
  const categoriesOf = (kind: MoneyType) => categories.filter((category) => category.type === kind);
  const toValues = ({ type, amount, title, description, date, receipts, ...chosen }: Draft) => ({
    ...{ type, title, description, date, receipts },
    amount: amount ?? 0,
    account_id: chosen.account_id ?? activeAccountId,
    category_id:
      chosen.category_id === undefined ? (categoriesOf(type)[0]?.id ?? null) : chosen.category_id,
  });
  const values = toValues(draft);
  const offered = categoriesOf(draft.type);
  const categoryId = values.category_id;

  const save = async () => {
    const problem = problemOf(draft, accountId);
    setError(problem && t(problem));
    if (problem) return;
    const { repeats, frequency, until } = draft;
    const repeat = repeats ? { frequency, until: until || null } : undefined;
    const { missing } = transaction
      ? await update.mutateAsync({
          ...changes(toValues),
          entered_in: currency,
          id: transaction.id,
          seen: transaction,
        })
      : await create.mutateAsync({ ...values, entered_in: currency, repeat });
    onClose();
    const warnings = await Promise.all(missing.map((key) => fetchText(`financeNotices.${key}`)));
    if (warnings.length > 0) {
      showToast({ message: warnings.join(' '), icon: 'warning', duration: 8000 });
    } else {
      const done = transaction ? 'transactionUpdatedToast' : 'transactionCreatedToast';
      showToast({ message: t(`finance.${done}`) });
    }
  };
  const tellFailure = (failure: unknown) => {
    // What the database says is no text for a person.
    const isOurs = failure instanceof Error && !(failure instanceof RequestError);
    const message = (isOurs && failure.message) || t('finance.transactionSaveError');
    setError(message);
    showError(message);
  };

  return (
    <Sheet title={t('transactionModal.title')} onClose={onClose}>
      <TypeSwitch
        label={t('transactionDetails.type')}
        texts="transactionModal"
        value={draft.type}
        onChange={(next) => {
          set({ type: next, category_id: undefined });
          setError(undefined);
        }}
      />
      <AmountInput
        label={t('transactionModal.amount')}
        currency={currency ?? 'USD'}
        value={draft.amount}
        onChange={set('amount')}
        className="text-2xl font-bold"
      />
      <TextInput
        label={t('transactionModal.concept')}
        placeholder={t('transactionModal.conceptPlaceholder')}
        maxLength={120}
        value={draft.title}
        onChange={set('title')}
      />
      {accounts.length > 0 && (
        <OptionPicker
          label={t('finance.account')}
          value={accountId}
          onChange={(id) => {
            set({ account_id: id });
            setError(undefined);
          }}
          options={accounts.map((account) => ({
            value: account.id,
            label: `${account.name} (${account.currency})`,
            icon: 'account_balance_wallet',
          }))}
        />
      )}
      {offered.length > 0 && (
        <OptionPicker
          label={t('transactionModal.category')}
          value={categoryId}
          onChange={set('category_id')}
          options={offered.map((category) => ({
            value: category.id,
            label: translateCategoryName(category.name, language),
            icon: categoryIcon(category),
          }))}
        />
      )}
      <TextInput
        type="date"
        label={t('transactionModal.date')}
        value={draft.date}
        onChange={set('date')}
      />
      {!transaction && <RepeatFields draft={draft} set={set} />}
      <ReceiptPicker files={draft.receipts} onChange={set('receipts')} />
      <TextArea
        label={t('transactionModal.note')}
        placeholder={t('transactionModal.notePlaceholder')}
        maxLength={500}
        value={draft.description}
        onChange={set('description')}
      />
      <SaveButton
        onPress={save}
        onError={tellFailure}
        error={error}
        disabled={!draft.date || endsBeforeStart(draft)}
      >
        {t('transactionModal.save')}
      </SaveButton>
    </Sheet>
  );
}

function problemOf({ amount, title }: Draft, accountId: string | undefined) {
  if (!amount) return 'finance.amountRequired';
  if (!title.trim()) return 'finance.conceptRequired';
  return accountId ? undefined : 'finance.accountRequired';
}
