/*
 * Draws the expense, income and transfer buttons, which wrap where they don't fit side by side. It
 * keeps no state: a press is only reported to the parent, which opens whatever follows.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import type { MoneyType } from '../rules/money';

interface QuickActionsProps {
  /**
   * One callback serves both kinds of entry, told apart by the type; a transfer has its own, as it
   * is not a `MoneyType` here.
   */
  onAdd: (type: MoneyType) => void;
  onTransfer: () => void;
}

export function QuickActions({ onAdd, onTransfer }: QuickActionsProps) {
  const { t } = useTranslation();
  // Built in each render so that labels and callbacks stay current. The icon is also the React
  // key, so no two actions may share one.
  const actions = [
    {
      icon: 'remove',
      label: t('transactionModal.expense'),
      color: 'text-error',
      press: () => onAdd('expense'),
    },
    {
      icon: 'add',
      label: t('transactionModal.income'),
      color: 'text-success',
      press: () => onAdd('income'),
    },
    {
      icon: 'swap_horiz',
      label: t('financePage.transfer'),
      color: 'text-warning',
      press: onTransfer,
    },
  ];
  return (
    <div className="flex flex-wrap gap-3">
      {actions.map(({ icon, label, color, press }) => (
        <button
          key={icon}
          type="button"
          onClick={press}
          className="control-card flex flex-1 min-h-12 items-center justify-center gap-1.5 px-1 py-2 text-sm font-semibold transition hover:bg-surface-container active:scale-[0.97]"
        >
          <Icon name={icon} size={20} className={color} />
          {label}
        </button>
      ))}
    </div>
  );
}
