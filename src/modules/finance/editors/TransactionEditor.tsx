/*
 * Creates a transaction or changes a stored one, optionally with a repetition and receipts. The
 * fields write into one draft, from which the account, the currency and the repetition are derived
 * on each render. On save the draft is checked first, then sent as a whole or as changes, and the
 * answer decides between a success toast and warnings. Failures end up in tellFailure, which
 * leaves the sheet open.
 */
import { useState } from 'react';
import { RequestError } from '@/core/data';
import { toDayKey } from '@/core/dates';
import { showToast } from '@/core/notices';
import { explain } from '@/core/notices/failure';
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
import { RepeatFields } from './RepeatFields';
import { TypeSwitch } from './TypeSwitch';
import { currencyOf, useFormAccounts } from './useFormAccounts';
import { type Repetition, useRepetition } from './useRepetition';

interface TransactionEditorProps {
  /** The one to change; left out for a new one. */
  transaction?: FinanceTransaction;
  /** Of a new one. */
  type?: MoneyType;
  accounts: FinanceAccount[];
  categories: FinanceCategory[];
  /**
   * Where a new transaction starts; a stored one opens with its own account.
   */
  activeAccountId: string | undefined;
  onClose: CloseSheet;
}

/** What isn't set shows the rule that has recorded the transaction. */
interface Draft extends Partial<Repetition> {
  type: MoneyType;
  amount: number | null;
  title: string;
  description: string;
  date: string;
  /** Undefined while there is no account. */
  account_id: string | undefined;
  category_id: string | null;
  receipts: File[];
}

/**
 * With a stored transaction the preset is ignored altogether, so a stored category of null stays
 * null and doesn't turn into the first one on the list. A stored type other than 'income' is read
 * as an expense. Receipts start empty in both cases, as the draft holds just the files picked in
 * this form.
 */
const newDraft = (
  stored: FinanceTransaction | undefined,
  preset: Pick<Draft, 'type' | 'account_id' | 'category_id'>,
): Draft => ({
  type: stored?.type === 'income' ? 'income' : stored ? 'expense' : preset.type,
  amount: stored?.amount ?? null,
  title: stored?.title ?? '',
  description: stored?.description ?? '',
  date: stored?.date ?? toDayKey(new Date()),
  account_id: (stored ?? preset).account_id,
  category_id: (stored ?? preset).category_id,
  receipts: [],
});

export function TransactionEditor({
  transaction,
  type = 'expense',
  accounts: listedAccounts,
  categories: listedCategories,
  activeAccountId,
  onClose,
}: TransactionEditorProps) {
  const { t, language } = useTranslation();
  const create = useCreateTransaction();
  const update = useUpdateTransaction();
  const accounts = useFormAccounts(listedAccounts);
  // Keeps the list from the first render, so the choices don't shift under the user if the prop
  // changes while the form is open.
  const [categories] = useState(listedCategories);
  const categoriesOf = (kind: MoneyType) => categories.filter((category) => category.type === kind);
  // Null when the type has no categories. That doesn't block saving, because problemOf doesn't ask
  // for a category.
  const firstCategory = (kind: MoneyType) => categoriesOf(kind)[0]?.id ?? null;
  const [draft, set, changes] = useDraft(() =>
    newDraft(transaction, { type, account_id: activeAccountId, category_id: firstCategory(type) }),
  );
  const [error, setError] = useState<string>();

  // Falls back to the first account when the draft has none. With no accounts at all it stays
  // undefined, and problemOf then stops the save.
  const accountId = draft.account_id ?? accounts[0]?.id;
  const currency = currencyOf(accountId, accounts, transaction);
  const offered = categoriesOf(draft.type);
  // `rules` is split off because it goes into the update and decides whether the repeat fields
  // appear, while the remainder is spread into RepeatFields as its props.
  const { rules, ...repetition } = useRepetition(transaction, draft);
  // The repetition fields of the draft land in `form` and are left out of the result, since they
  // are sent separately as `repeat`.
  const toValues = ({ type, title, description, date, receipts, ...form }: Draft) => ({
    ...{ type, title, description, date, receipts },
    amount: form.amount ?? 0,
    account_id: form.account_id ?? accountId,
    category_id: form.category_id,
  });

  const save = async () => {
    const problem = problemOf(draft, accountId);
    // This also clears an earlier message: when nothing is wrong, `problem` is undefined and so is
    // the new error.
    setError(problem && t(problem));
    if (problem) return;
    const { repeats, frequency, until } = repetition.value;
    // Undefined while the switch is off. With the switch on and no last date, `until` is sent as
    // null.
    const repeat = repeats ? { frequency, until: until || null } : undefined;
    // An update takes only the changed fields, but its `repeat` gets all values of the form,
    // touched or not. Either call resolves to an object whose `missing` lists the keys of the
    // warnings to show.
    const { missing } = transaction
      ? await update.mutateAsync({
          ...changes(toValues),
          entered_in: currency,
          id: transaction.id,
          seen: transaction,
          repeat: repeat && { ...toValues(draft), entered_in: currency, ...repeat },
          rules,
        })
      : await create.mutateAsync({ ...toValues(draft), entered_in: currency, repeat });
    // The transaction is stored by now, so the sheet closes before the warning texts are fetched
    // and doesn't wait for them.
    onClose();
    const warnings = await Promise.all(missing.map((key) => fetchText(`financeNotices.${key}`)));
    // All warnings share one toast, which takes the place of the success message.
    if (warnings.length > 0) {
      showToast({ message: warnings.join(' '), icon: 'warning', duration: 8000 });
    } else {
      const done = transaction ? 'transactionUpdatedToast' : 'transactionCreatedToast';
      showToast({ message: t(`finance.${done}`) });
    }
  };
  // An error raised by the app itself shows its own message. A RequestError, a thrown value that
  // is no Error, or an empty message goes through `explain` with the general save text instead.
  // The result appears both in the form and as a toast.
  const tellFailure = (failure: unknown) => {
    // What the database says is no text for a person.
    const isOurs = failure instanceof Error && !(failure instanceof RequestError);
    const message =
      (isOurs && failure.message) || explain(t('finance.transactionSaveError'), failure);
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
          // The old category belongs to the other type, so type and category change in one step.
          set({ type: next, category_id: firstCategory(next) });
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
            // An error about a missing account would be out of date once one has been chosen.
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
          value={draft.category_id}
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
      {rules && !transaction?.transfer_id && <RepeatFields {...repetition} set={set} />}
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
        disabled={!draft.date || repetition.endsBeforeStart}
      >
        {t('transactionModal.save')}
      </SaveButton>
    </Sheet>
  );
}

/**
 * Returns the text key of the first problem, or undefined when the draft can be saved. The order
 * is amount, title, account, so an untouched new form complains about the amount only. An amount
 * of 0 and a title of spaces count as missing.
 */
function problemOf({ amount, title }: Draft, accountId: string | undefined) {
  if (!amount) return 'finance.amountRequired';
  if (!title.trim()) return 'finance.conceptRequired';
  return accountId ? undefined : 'finance.accountRequired';
}
