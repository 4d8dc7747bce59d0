/*
 * Edits a recurring rule, or creates one when no rule is passed. A draft is filled from the rule
 * or from defaults, the fields write into it, and the account, the currency and the completeness
 * check are derived from it on each render. Saving turns the draft into stored values, sends
 * either the changes or the whole, and then closes the sheet.
 */
import { toDayKey } from '@/core/dates';
import { showToast } from '@/core/notices';
import { usePreferencesStore } from '@/core/preferences';
import { fetchText, useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { SaveButton } from '@/ui/SaveButton';
import { Select } from '@/ui/Select';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { useFinanceAccounts } from '../data/accounts';
import { DEFAULT_CURRENCY, DEFAULT_REMINDER_DAYS } from '../data/preferences';
import {
  type RecurringRule,
  useCreateRecurringTransaction,
  useUpdateRecurringTransaction,
} from '../data/recurring';
import { useFinanceTransactions } from '../data/transactions';
import type { MoneyType } from '../rules/money';
import { type Frequency, frequencyTexts } from '../rules/recurrence';
import { AmountInput } from './AmountInput';
import { CategoryChips } from './CategoryChips';
import { ReminderPicker } from './ReminderPicker';
import { TypeSwitch } from './TypeSwitch';
import { currencyOf, useFormAccounts } from './useFormAccounts';

/**
 * Negative, so that it can't collide with a real number of days and passes unchanged through the
 * Math.min in chooseFrequency.
 */
const NO_REMINDER = -1;

const frequencies = Object.keys(frequencyTexts) as Frequency[];

interface Draft {
  type: MoneyType;
  title: string;
  amount: number | null;
  /** Nothing chosen yet: the first account. */
  account_id: string | undefined;
  category_id: string | null;
  frequency: Frequency;
  reminder_days: number;
  start_date: string;
  end_date: string;
}

/**
 * Any stored type other than 'income' is read as an expense. A stored amount of 0 becomes null,
 * which counts as not filled in. usualReminder is declared further down, which works because this
 * function first runs when the editor renders.
 */
const newDraft = (rule: RecurringRule | undefined): Draft => ({
  type: rule?.type === 'income' ? 'income' : 'expense',
  title: rule?.title ?? '',
  amount: rule?.amount || null,
  account_id: rule?.account_id,
  category_id: rule?.category_id ?? null,
  frequency: (rule?.frequency as Frequency | undefined) ?? 'monthly',
  reminder_days: rule?.reminder_days ?? usualReminder(),
  start_date: rule?.start_date ?? toDayKey(new Date()),
  end_date: rule?.end_date ?? '',
});

/** The setting writes 0 for no reminder, which a rule keeps for the day itself. */
const usualReminder = () => {
  // The setting is taken as it is at the moment a draft is built. A 0 becomes -1, a 3 stays 3, and
  // an unset preference gives DEFAULT_REMINDER_DAYS.
  const { finance_recurring_reminder_days: days } = usePreferencesStore.getState().preferences;
  return days === 0 ? NO_REMINDER : (days ?? DEFAULT_REMINDER_DAYS);
};

/**
 * Two fields depend on others. A change of type clears the category, which belonged to the old
 * type. The reminder picker gets a new key when the rule becomes daily or stops being so, which
 * remounts it: it decides only on mount whether its free number field is open.
 */
export function RecurringEditor({ rule, onClose }: SheetProps<RecurringRule, 'rule'>) {
  const { t } = useTranslation();
  const { data = [], isSuccess } = useFinanceAccounts();
  const accounts = useFormAccounts(data);
  // What a correction does to the next payment depends on those recorded.
  useFinanceTransactions();
  const create = useCreateRecurringTransaction();
  const update = useUpdateRecurringTransaction();
  const [draft, set, changes] = useDraft(() => newDraft(rule));

  // Worked out on each render and not written into the draft, because the account data is an empty
  // list until the query has delivered.
  const accountId = draft.account_id ?? accounts[0]?.id;
  const currency = currencyOf(accountId, accounts, rule);
  // Both dates are year-month-day text, so comparing them as strings orders them by time. An end
  // on the start date itself is allowed, and an empty end is never compared.
  const endsBeforeStart = draft.end_date !== '' && draft.end_date < draft.start_date;
  // An amount of 0 is falsy and counts as missing, as null does, and a title of spaces alone
  // doesn't pass either.
  const isComplete = draft.title.trim() && draft.amount && draft.start_date && !endsBeforeStart;

  const save = async () => {
    if (!accountId || !draft.amount) return;
    // Gives a form the shape that is stored: an empty end date becomes null, and the account shown
    // by default is filled in even if the user never touched that field. It is a function because
    // both `changes` and the create call need it.
    const toValues = (form: Draft) => ({
      ...form,
      title: form.title.trim(),
      amount: form.amount ?? 0,
      account_id: form.account_id ?? accountId,
      end_date: form.end_date || null,
    });
    const changed = changes(toValues);
    // The currency goes along only when the amount is among the changes. Renaming a rule, for
    // example, sends undefined here.
    const entered_in = 'amount' in changed ? currency : undefined;
    // An edit sends the changed fields with the rule as `seen`; a new rule sends every value. If
    // either call rejects, the lines below don't run and the sheet stays open.
    await (rule
      ? update.mutateAsync({ ...changed, entered_in, id: rule.id, seen: rule })
      : create.mutateAsync({ ...toValues(draft), entered_in }));
    onClose();
    // Only a new rule is announced; an edit just closes the sheet.
    if (!rule) showToast({ message: await fetchText('finance.recurringCreatedToast') });
  };

  // A daily rule offers reminders of 0 or 1 day, so a longer one is cut in the same step as the
  // frequency changes: 3 becomes 1, while 0 and -1 stay. For the other frequencies the spread of
  // `false` adds nothing and the reminder is kept.
  const chooseFrequency = (frequency: Frequency) =>
    set({
      frequency,
      ...(frequency === 'daily' && { reminder_days: Math.min(draft.reminder_days, 1) }),
    });

  return (
    <Sheet
      title={t('recurringTransactionModal.title')}
      subtitle={t('financeForms.rule.subtitle')}
      onClose={onClose}
    >
      <TypeSwitch
        label={t('recurringTransactionModal.title')}
        texts="recurringTransactionModal"
        value={draft.type}
        onChange={(type) => set({ type, category_id: null })}
      />
      <AmountInput
        label={t('financeForms.rule.amount')}
        currency={currency ?? DEFAULT_CURRENCY}
        value={draft.amount}
        onChange={set('amount')}
        className="text-2xl font-bold"
      />
      <TextInput
        label={t('financeForms.rule.concept')}
        placeholder={t('recurringTransactionModal.conceptPlaceholder')}
        maxLength={150}
        value={draft.title}
        onChange={set('title')}
      />
      <Select
        label={t('financeForms.rule.account')}
        hint={isSuccess && accounts.length === 0 && t('financeNotices.noAccount')}
        value={accountId}
        onChange={(id) => set({ account_id: id })}
        options={accounts.map(({ id, name }) => ({ value: id, label: name }))}
      />
      <CategoryChips type={draft.type} value={draft.category_id} onChange={set('category_id')} />
      <OptionPicker
        variant="segments"
        label={t('financeForms.rule.frequency')}
        value={draft.frequency}
        onChange={chooseFrequency}
        options={frequencies.map((value) => ({ value, label: t(frequencyTexts[value]) }))}
      />
      <ReminderPicker
        key={String(draft.frequency === 'daily')}
        label={t('financeForms.rule.reminder')}
        value={draft.reminder_days}
        onChange={set('reminder_days')}
        choices={draft.frequency === 'daily' ? [0, 1] : [1, 2, 3]}
        none={NO_REMINDER}
        takesOwn={draft.frequency !== 'daily'}
      />
      <div className="grid grid-pairs gap-4">
        <TextInput
          type="date"
          label={t('financeForms.rule.startDate')}
          value={draft.start_date}
          onChange={set('start_date')}
        />
        <TextInput
          type="date"
          label={t('financeForms.rule.endDate')}
          min={draft.start_date}
          value={draft.end_date}
          onChange={set('end_date')}
          error={endsBeforeStart && t('financeForms.rule.endBeforeStart')}
        />
      </div>
      <SaveButton disabled={!isComplete || !accountId} onPress={save}>
        {t('recurringTransactionModal.save')}
      </SaveButton>
    </Sheet>
  );
}
