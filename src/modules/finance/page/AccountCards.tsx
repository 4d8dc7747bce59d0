import { useEffect, useMemo, useRef } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import type { FinanceAccount } from '../accounts';
import { accountTotals } from '../rules';
import type { FinanceTransaction } from '../transactions';
import { AccountCard } from './AccountCard';

interface AccountCardsProps {
  accounts: FinanceAccount[];
  transactions: FinanceTransaction[];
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
  const totals = useMemo(() => accountTotals(accounts, transactions), [accounts, transactions]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another account is another card
  useEffect(() => {
    const card = row.current?.querySelector('[aria-pressed="true"]');
    card?.scrollIntoView({ inline: 'center', block: 'nearest' });
  }, [activeId]);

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
