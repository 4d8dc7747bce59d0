/*
 * Introduces the finance page in three slides, then asks for the first account's currency, name,
 * balance and monthly limit. The answers stay in a draft until the user finishes; the account is
 * then created first and the preferences are saved after it. Skipping saves just the mark that the
 * introduction is done, without an account.
 */
import { currencySymbol } from '@/core/formats';
import { showError } from '@/core/notices/toast';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { FirstRun } from '@/ui/FirstRun';
import { MoneyInput } from '@/ui/MoneyInput';
import { OptionPicker } from '@/ui/OptionPicker';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { useCreateAccount } from '../data/accounts';
import { DEFAULT_CURRENCY, mainCurrencies } from '../data/preferences';

/**
 * A function rather than a constant, so the preferred currency is read when the draft is made and
 * not when the module loads. An empty preference falls back to the default. Amounts start as null,
 * which keeps an untouched field apart from a typed 0.
 */
const newDraft = () => ({
  currency: usePreferencesStore.getState().preferences.finance_currency || DEFAULT_CURRENCY,
  name: '',
  balance: null as number | null,
  limit: null as number | null,
});

/** Introduces the page and creates the first account. */
export function FinanceFirstRun() {
  const { t } = useTranslation();
  // `getState` takes the action without subscribing, so changed preferences do not render this
  // form again.
  const { updatePreferences } = usePreferencesStore.getState();
  const create = useCreateAccount();
  const [draft, set] = useDraft(newDraft);
  const { currency, name, balance, limit } = draft;

  // The order matters: if creating the account fails, the rejection stops the function before
  // `finance_onboarding` is set, so the introduction is not marked as done.
  const finish = async () => {
    // An empty limit is saved as 0, and the same figure goes to both the account and the
    // preferences.
    const budget = limit ?? 0;
    await create.mutateAsync({ name, currency, balance: balance ?? 0, budget_limit: budget });
    await updatePreferences({
      finance_currency: currency,
      finance_onboarding: true,
      finance_budget_limit: budget,
    });
  };

  // A name of spaces alone blocks finishing, since it is empty once trimmed. Changing the currency
  // changes the sign beside both amounts but does not convert what was typed. The limit is marked
  // `unsigned`; the opening balance is not.
  return (
    <FirstRun
      slides={[
        {
          icon: 'payments',
          title: t('financeOnboarding.slide1Title'),
          description: t('financeOnboarding.slide1Desc'),
        },
        {
          icon: 'pie_chart',
          title: t('financeOnboarding.slide2Title'),
          description: t('financeOnboarding.slide2Desc'),
        },
        {
          icon: 'currency_exchange',
          title: t('financeOnboarding.slide3Title'),
          description: t('financeOnboarding.slide3Desc'),
        },
      ]}
      setupLabel={t('financeOnboarding.setupTitle')}
      onSkip={() => updatePreferences({ finance_onboarding: true })}
      onFinish={finish}
      onError={() => showError(t('financeOnboarding.saveError'))}
      cannotFinish={!name.trim()}
      finishLabel={t('financeOnboarding.finishBtn')}
    >
      <div>
        <h2 className="text-2xl font-bold">{t('financeOnboarding.setupTitle')}</h2>
        <p className="mt-2 text-on-surface-variant">{t('financeOnboarding.setupDesc')}</p>
      </div>
      <OptionPicker
        label={t('financeOnboarding.currency')}
        value={currency}
        onChange={(code) => set({ currency: code })}
        options={mainCurrencies}
      />
      <TextInput
        label={t('financeOnboarding.accountName')}
        placeholder={t('financeOnboarding.accountNamePlaceholder')}
        value={name}
        onChange={set('name')}
      />
      <MoneyInput
        label={t('financeOnboarding.initialBalance')}
        currency={currencySymbol(currency)}
        value={balance}
        onChange={set('balance')}
      />
      <MoneyInput
        label={t('financeOnboarding.monthlyLimit')}
        currency={currencySymbol(currency)}
        placeholder={t('financePage.limitPlaceholder')}
        value={limit}
        unsigned
        onChange={set('limit')}
      />
    </FirstRun>
  );
}
