/*
 * Records a transfer between two accounts, converting the amount if their currencies differ. The
 * outer component checks that there are two accounts to choose from; the inner form holds the
 * draft and sends it. The credited sum is derived on each render from the amount and the exchange
 * rate unless the user has typed one. Changing the amount or either account drops the typed sum,
 * which applied to the earlier figures.
 */
import { toDayKey } from '@/core/dates';
import { showToast } from '@/core/notices';
import { reasonFor } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { SaveButton } from '@/ui/SaveButton';
import { Select } from '@/ui/Select';
import { Sheet } from '@/ui/Sheet';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import type { CloseSheet } from '@/ui/useSheet';
import type { FinanceAccount } from '../data/accounts';
import { useExchangeRate } from '../data/currencies';
import { useCreateTransfer } from '../data/transfers';
import { roundToCents } from '../rules/money';
import { AmountInput } from './AmountInput';
import { useFormAccounts } from './useFormAccounts';

interface TransferEditorProps {
  accounts: FinanceAccount[];
  activeAccountId: string | undefined;
  onClose: CloseSheet;
}

interface Draft {
  from: FinanceAccount | undefined;
  /** Undefined when its account has been chosen as `from`. */
  to: FinanceAccount | undefined;
  amount: number | null;
  /** The amount in the target currency, when the user overrides the exchange rate. */
  credited: number | null;
  date: string;
  note: string;
}

/**
 * Starts from the active account, or from the first one if the active account isn't in the list.
 * The target is the first account that isn't the source: with A, B and C listed and B active, the
 * transfer goes from B to A. The comparison is by object, which works because both come from the
 * same array.
 */
function newDraft(accounts: FinanceAccount[], activeAccountId: string | undefined): Draft {
  const from = accounts.find(({ id }) => id === activeAccountId) ?? accounts[0];
  return {
    from,
    to: accounts.find((account) => account !== from),
    amount: null,
    credited: null,
    date: toDayKey(new Date()),
    note: '',
  };
}

export function TransferEditor({
  accounts: listed,
  activeAccountId,
  onClose,
}: TransferEditorProps) {
  const { t } = useTranslation();
  const accounts = useFormAccounts(listed);
  return (
    <Sheet title={t('finance.transferTitle')} onClose={onClose}>
      {accounts.length < 2 ? (
        <p className="py-6 text-center text-on-surface-variant">
          {t('finance.transferNoAccounts')}
        </p>
      ) : (
        <TransferForm accounts={accounts} activeAccountId={activeAccountId} onClose={onClose} />
      )}
    </Sheet>
  );
}

/**
 * A component of its own, so that its draft is first built when at least two accounts exist and
 * newDraft can fill both ends. The two ends are kept apart in two ways: the target list leaves out
 * the source, and choosing the current target as the source empties the target.
 */
function TransferForm({ accounts, activeAccountId, onClose }: TransferEditorProps) {
  const { t } = useTranslation();
  const transfer = useCreateTransfer();
  const [draft, set] = useDraft(() => newDraft(accounts, activeAccountId));
  const { from, to, amount, date, note } = draft;

  // The selects work with ids, while the draft holds whole accounts, so that names and currencies
  // are at hand for sending.
  const find = (wanted: string) => accounts.find(({ id }) => id === wanted);
  // False while no target is chosen, which hides the conversion block.
  const converts = to !== undefined && to.currency !== from?.currency;
  const { rate, isEstimate } = useExchangeRate(from?.currency, to?.currency);
  // Null for an empty or zero amount and while there is no rate. An amount of 12.34 at a rate of
  // 0.9 gives 11.106, rounded to 11.11.
  const estimate = amount && rate ? roundToCents(amount * rate) : null;
  // A typed sum wins over the estimate, and emptying that field brings the estimate back. Between
  // accounts of one currency the amount itself is credited. Null means that the sum isn't known
  // yet, and it keeps the button disabled.
  const credited = converts ? (draft.credited ?? estimate) : amount;

  const send = async () => {
    // `credited` is compared with null because 0 is a possible estimate: 0.01 at a rate of 0.2
    // rounds to 0. Such a transfer goes on and is raised to 0.01 below.
    if (!from || !to || !amount || credited === null) return;
    await transfer.mutateAsync({
      fromAccountId: from.id,
      toAccountId: to.id,
      amount,
      // A small amount can be less than a cent of a strong currency.
      targetAmount: Math.max(credited, 0.01),
      date,
      note,
      fromAccountName: from.name,
      toAccountName: to.name,
      fromCurrency: from.currency,
      toCurrency: to.currency,
    });
    // Reached only after the mutation has resolved; a rejection goes to the button's onError and
    // the form keeps its values.
    onClose();
    showToast({ message: t('finance.transferCreatedToast') });
  };

  return (
    <>
      <Select
        label={t('finance.transferFrom')}
        value={from?.id}
        onChange={(id) =>
          set({ from: find(id), to: id === to?.id ? undefined : to, credited: null })
        }
        options={accounts.map(option)}
      />
      <Icon name="swap_vert" className="-my-2 self-center text-on-surface-variant" />
      <Select
        label={t('finance.transferTo')}
        value={to?.id}
        onChange={(id) => set({ to: find(id), credited: null })}
        options={accounts.filter(({ id }) => id !== from?.id).map(option)}
      />
      <AmountInput
        label={t('finance.transferAmount')}
        currency={from?.currency ?? 'USD'}
        value={amount}
        onChange={(next) => set({ amount: next, credited: null })}
      />
      {converts && (
        <div className="space-y-3 rounded-2xl bg-surface-container p-4">
          <p className="flex items-center gap-2 font-medium">
            <Icon name="currency_exchange" size={20} className="text-primary" />
            {t('financePage.conversion', { from: from?.currency ?? '', to: to.currency })}
          </p>
          <AmountInput
            label={t('financePage.credited', { account: to.name })}
            currency={to.currency}
            hint={isEstimate && rate !== undefined && t('financePage.estimatedRate')}
            value={credited}
            onChange={(next) => set({ credited: next })}
          />
        </div>
      )}
      <TextInput
        type="date"
        label={t('finance.transferDate')}
        value={date}
        onChange={set('date')}
      />
      <TextArea
        label={t('finance.transferNote')}
        placeholder={t('finance.transferNotePlaceholder')}
        value={note}
        onChange={set('note')}
      />
      <SaveButton
        onPress={send}
        disabled={!to || !amount || credited === null || !date}
        onError={(error) => showError(t(reasonFor(error) ?? 'financePage.transferFailed'))}
      >
        {t('finance.transferConfirm')}
      </SaveButton>
    </>
  );
}

/**
 * Shared by both selects. As a const below its users it is still ready in time, because it is read
 * only when the form renders.
 */
const option = ({ id, name, currency }: FinanceAccount) => ({
  value: id,
  label: `${name} (${currency})`,
});
