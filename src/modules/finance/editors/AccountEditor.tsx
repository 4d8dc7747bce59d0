/*
 * Shows the sheet in which an account is created or edited. The form's state lives in the
 * useAccountForm hook: fields read their value from it and write back through its setters. While
 * the hook reports a currency conversion, a notice explains it, and the amounts and the save
 * button stay locked until the rate is there.
 */
import { useMemo } from 'react';
import { currencySymbol } from '@/core/formats';
import { type Language, useTranslation } from '@/core/texts';
import { ColorPicker } from '@/ui/ColorPicker';
import { Icon } from '@/ui/Icon';
import { MoneyInput } from '@/ui/MoneyInput';
import { SaveButton } from '@/ui/SaveButton';
import { Select } from '@/ui/Select';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { Toggle } from '@/ui/Toggle';
import type { FinanceAccount } from '../data/accounts';
import { supportedCurrencies } from '../data/currencies';
import type { FinanceTransaction } from '../data/transactions';
import { useAccountForm } from './useAccountForm';

/**
 * Also stands in for the stored color 'default', so that the picker gets a value from its own
 * list.
 */
const NEUTRAL = 'bg-surface-container-high border border-border-subtle text-on-surface';

/** Stored as class names, which the card uses directly. */
const accountColorPresets = [
  NEUTRAL,
  'bg-blue-600 text-white',
  'bg-indigo-600 text-white',
  'bg-purple-600 text-white',
  'bg-violet-600 text-white',
  'bg-emerald-600 text-white',
  'bg-green-600 text-white',
  'bg-teal-600 text-white',
  'bg-cyan-600 text-white',
  'bg-sky-600 text-white',
  'bg-rose-600 text-white',
  'bg-pink-600 text-white',
  'bg-red-600 text-white',
  'bg-orange-600 text-white',
  'bg-amber-600 text-white',
];

/** The table's own names are Spanish. */
function currencyOptions(language: Language) {
  // Gives the names in the user's language. In English, USD reads 'USD - US Dollar' after its
  // flag, while Spanish takes the table's name without the code.
  const names = new Intl.DisplayNames(language, { type: 'currency' });
  return supportedCurrencies.map(({ code, flag, name }) => ({
    value: code,
    label: `${flag} ${language === 'es' ? name : `${code} - ${names.of(code)}`}`,
  }));
}

/**
 * Without an account, the sheet shows the titles and labels for creating one.
 */
interface AccountEditorProps extends SheetProps<FinanceAccount, 'account'> {
  transactions: FinanceTransaction[];
  /**
   * Handed to the form's save, not called here.
   */
  onCreated: (id: string) => void;
}

export function AccountEditor({ account, transactions, onCreated, onClose }: AccountEditorProps) {
  const { t, language } = useTranslation();
  // Rebuilt only when the language changes, not at each key press in the form.
  const currencies = useMemo(() => currencyOptions(language), [language]);
  // Money fields go through setAmount, the others through set. The transactions are passed on to
  // the hook and not used elsewhere in the sheet.
  const { form, set, setAmount, save, conversion, isComplete } = useAccountForm(
    account,
    transactions,
  );
  // Follows the currency selected in the form, so it changes before the conversion's rate has
  // arrived. The lock below keeps amounts from being typed in that gap.
  const symbol = currencySymbol(form.currency);
  // Without the rate, an amount typed now couldn't follow another change of currency.
  const awaitsRate = conversion !== undefined && !conversion.rate;

  // The sheet closes once the save has resolved; if it rejects, the sheet stays open with what was
  // typed. Opening an account with the color 'default' doesn't change it: the form gets another
  // color only when one is picked.
  return (
    <Sheet title={t(`addAccountModal.${account ? 'editTitle' : 'title'}`)} onClose={onClose}>
      <TextInput
        label={t('addAccountModal.accountName')}
        placeholder={t('addAccountModal.accountNamePlaceholder')}
        value={form.name}
        onChange={set('name')}
      />
      <Select
        label={t('finance.defaultCurrency')}
        options={currencies}
        placeholder={form.currency}
        value={form.currency}
        onChange={set('currency')}
      />
      {conversion && <ConversionNotice {...conversion} />}
      <MoneyInput
        label={t(`addAccountModal.${account ? 'currentBalance' : 'initialBalance'}`)}
        currency={symbol}
        disabled={awaitsRate}
        value={form.balance}
        onChange={setAmount('balance')}
      />
      <div className="grid gap-4 sm:grid-cols-2">
        <MoneyInput
          label={t('addAccountModal.savingsGoal')}
          currency={symbol}
          unsigned
          disabled={awaitsRate}
          value={form.savings_goal}
          onChange={setAmount('savings_goal')}
        />
        <TextInput
          label={t('addAccountModal.savingsGoalName')}
          placeholder={t('addAccountModal.savingsGoalNamePlaceholder')}
          value={form.savings_goal_name}
          onChange={set('savings_goal_name')}
        />
      </div>
      <ColorPicker
        label={t('addAccountModal.color')}
        colors={accountColorPresets}
        value={form.color === 'default' ? NEUTRAL : form.color}
        onChange={set('color')}
      />
      <MoneyInput
        label={t('finance.budgetLimit')}
        currency={symbol}
        unsigned
        disabled={awaitsRate}
        value={form.budget_limit}
        onChange={setAmount('budget_limit')}
      />
      <SettingsCard>
        <SettingsRow
          title={t('finance.strictLimit')}
          description={t('finance.strictLimitDescription')}
        >
          <Toggle
            ariaLabel={t('finance.strictLimit')}
            checked={form.strict_limit}
            onChange={set('strict_limit')}
          />
        </SettingsRow>
      </SettingsCard>
      <SaveButton
        disabled={!isComplete || awaitsRate}
        onPress={() => save(onCreated).then(onClose)}
      >
        {account ? t('accountOptions.editAccount') : t('addAccountModal.createAccount')}
      </SaveButton>
    </Sheet>
  );
}

/**
 * Matches the form's conversion, which is spread into the notice.
 */
interface ConversionNoticeProps {
  from: string;
  to: string;
  /** Undefined while it is loading. */
  rate: number | undefined;
  /**
   * Picks the text for an estimated rate instead of the plain one.
   */
  isEstimate: boolean;
}

/** Warns that changing the currency converts the account's past amounts. */
function ConversionNotice({ from, to, rate, isEstimate }: ConversionNoticeProps) {
  const { t } = useTranslation();
  // The keys are the placeholders' names in the text. The rate is a whole equation: from USD to
  // EUR at 0.9 it reads '1 USD = 0.9 EUR', with '…' for the number while it loads.
  const values: Record<string, string> = { from, to, rate: `1 ${from} = ${rate ?? '…'} ${to}` };
  // Split at its placeholders, the text has the name of a value at every second position.
  const parts = t(`financeForms.conversion.${isEstimate ? 'estimated' : 'text'}`).split(
    /\{(\w+)\}/,
  );
  // A text like 'From {from} to {to}' is split into 'From ', 'from', ' to ', 'to' and ''. Odd
  // positions are therefore looked up in the values and set in bold, even ones are printed as they
  // are. The status role lets screen readers announce the notice when it appears.
  return (
    <div role="status" className="flex animate-rise-in gap-3 rounded-2xl bg-primary/10 p-4 text-sm">
      <Icon name="published_with_changes" className="text-primary" />
      <div>
        <h3 className="font-semibold">{t('financeForms.conversion.title')}</h3>
        <p className="mt-1 text-on-surface-variant">
          {parts.map((part, index) =>
            index % 2 ? (
              <strong key={part} className="text-on-surface">
                {values[part]}
              </strong>
            ) : (
              part
            ),
          )}
        </p>
      </div>
    </div>
  );
}
