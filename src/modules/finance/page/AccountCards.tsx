/*
 * Shows the accounts as a row of cards that snaps sideways, ending in a tile that adds another.
 * Totals are worked out once for all accounts from the transactions and handed to each card by
 * account id. Choosing a card, opening its options and adding an account go to the parent through
 * callbacks; the parent answers with a new `activeId`, which highlights the card and scrolls it to
 * the middle.
 */
import { useEffect, useMemo, useRef } from 'react';
import { formatCurrency } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { ProgressBar } from '@/ui/Progress';
import type { FinanceAccount } from '../data/accounts';
import type { FinanceTransaction } from '../data/transactions';
import { accountTotals, type Totals } from '../rules/money';
import { FittedAmount } from './FittedAmount';

interface AccountCardsProps {
  accounts: FinanceAccount[];
  transactions: FinanceTransaction[];
  /**
   * When undefined, or not in the list, no card is pressed and all of them are dimmed.
   */
  activeId: string | undefined;
  onChoose: (id: string) => void;
  onOptions: (account: FinanceAccount) => void;
  onAdd: () => void;
}

export function AccountCards({
  accounts,
  transactions,
  activeId,
  onChoose,
  onOptions,
  onAdd,
}: AccountCardsProps) {
  const { t } = useTranslation();
  const row = useRef<HTMLUListElement>(null);
  // Totals cover the whole list at once, so changing the active card does not add the transactions
  // up again.
  const totals = useMemo(() => accountTotals(accounts, transactions), [accounts, transactions]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: must run again when the active account changes
  useEffect(() => {
    // Effects run after the DOM is updated, so the pressed button already belongs to the new
    // active account. The selector relies on `aria-pressed` in `AccountCard`; the options and add
    // buttons do not carry it. `block: 'nearest'` keeps the page from scrolling vertically more
    // than it must.
    const card = row.current?.querySelector('[aria-pressed="true"]');
    card?.scrollIntoView({ inline: 'center', block: 'nearest' });
  }, [activeId]);

  // With no accounts, the add tile takes the full width instead of a card's place.
  return (
    <ul
      ref={row}
      className="scroll-row -mx-4 -my-2 snap-x snap-mandatory scroll-smooth gap-3 px-4 py-3 lg:-mx-2 lg:px-2 pointer-fine:[scrollbar-width:thin]"
    >
      {accounts.map((account) => (
        <li key={account.id} className={CARD_PLACE}>
          <AccountCard
            account={account}
            totals={totals.get(account.id)}
            isActive={account.id === activeId}
            onChoose={onChoose}
            onOptions={onOptions}
          />
        </li>
      ))}
      <li className={accounts.length > 0 ? CARD_PLACE : 'w-full'}>
        <button
          type="button"
          onClick={onAdd}
          className="flex size-full min-h-40 flex-col items-center justify-center gap-2 rounded-3xl border-2 border-outline-variant border-dashed font-medium text-on-surface-variant transition hover:border-primary hover:text-primary active:scale-[0.98]"
        >
          <Icon name="add" size={32} />
          {t('finance.addNewAccount')}
        </button>
      </li>
    </ul>
  );
}

const CARD_PLACE = 'flex w-72 max-w-[85%] shrink-0 snap-center';

/**
 * Matches anywhere in the stored class text: `bg-red-500` passes, while `bg-slate-200` does not
 * and gets the neutral card.
 */
const HUES =
  /bg-(red|green|blue|purple|emerald|indigo|violet|amber|rose|teal|cyan|sky|lime|fuchsia|pink|orange)/;

const NEUTRAL = 'border border-outline-variant/60 bg-surface';

interface AccountCardProps {
  account: FinanceAccount;
  /**
   * Undefined when the totals hold no entry for this account; the card then shows zeros.
   */
  totals: Totals | undefined;
  isActive: boolean;
  onChoose: (id: string) => void;
  onOptions: (account: FinanceAccount) => void;
}

/**
 * Draws one card as two sibling buttons, because a button may not contain another. The options
 * button lies over the corner of the large one, whose name keeps `pr-10` free so that the text
 * does not run beneath it.
 */
function AccountCard({ account, totals, isActive, onChoose, onOptions }: AccountCardProps) {
  const { t, language } = useTranslation();
  const { incomes = 0, expenses = 0, balance = 0 } = totals ?? {};
  const money = (amount: number) => formatCurrency(amount, account.currency, language);
  // A color that is missing or not among the hues becomes undefined, which lets `??` below pick
  // the neutral style.
  const color = account.color && HUES.test(account.color) ? account.color : undefined;

  return (
    <div
      className={`relative w-full rounded-3xl transition duration-300 ${color ?? NEUTRAL} ${isActive ? 'shadow-lg shadow-black/10' : 'scale-95 opacity-50'}`}
    >
      <button
        type="button"
        aria-pressed={isActive}
        onClick={() => onChoose(account.id)}
        className="flex size-full min-h-40 flex-col rounded-3xl p-5 text-left"
      >
        <span className="block w-full truncate pr-10 text-sm font-semibold tracking-wide uppercase">
          {account.name}
        </span>
        <span className="@container mt-1 mb-4 block w-full text-2xl font-bold tabular-nums">
          <FittedAmount>{money(balance)}</FittedAmount>
        </span>
        {account.savings_goal > 0 && (
          <SavingsGoal
            name={account.savings_goal_name || t('finance.savingsGoal')}
            percent={goalPercent(balance, account.savings_goal)}
          />
        )}
        <span className="mt-auto flex w-full flex-wrap justify-between gap-x-3 text-xs font-medium tabular-nums">
          <span>
            +{money(incomes)} {t('finance.incomeShort')}
          </span>
          <span>
            -{money(expenses)} {t('finance.expenseShort')}
          </span>
        </span>
      </button>
      <button
        type="button"
        aria-label={t('financePage.accountOptions', { name: account.name })}
        onClick={() => onOptions(account)}
        className="absolute top-2 right-2 flex size-11 items-center justify-center rounded-full transition-colors hover:bg-black/10"
      >
        <Icon name="more_horiz" />
      </button>
    </div>
  );
}

/**
 * Rounds, then clamps to 0–100: 50 of 200 gives 25, 300 of 200 gives 100, and a negative balance
 * gives 0. The goal must be above zero, which the card checks before it shows the bar; a goal of 0
 * would divide by zero.
 */
const goalPercent = (balance: number, goal: number) =>
  Math.min(100, Math.max(0, Math.round((balance * 100) / goal)));

/**
 * Built from spans because it sits inside the card's button, where HTML allows no block elements
 * such as `div`.
 */
function SavingsGoal({ name, percent }: { name: string; percent: number }) {
  return (
    <span className="mb-4 block w-full text-xs font-medium">
      <span className="mb-1 flex justify-between gap-2">
        <span className="truncate">{name}</span>
        <span className="tabular-nums">{percent}%</span>
      </span>
      <ProgressBar value={percent} height={6} className="text-current" />
    </span>
  );
}
