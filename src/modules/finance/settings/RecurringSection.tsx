import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { Icon } from '@/ui/Icon';
import { SettingsCard } from '@/ui/SettingsCard';
import { useFinanceAccounts } from '../accounts';
import { formatCurrency, formatDisplayDate } from '../format';
import { frequencyTexts, RecurringEditor } from '../RecurringEditor';
import type { Frequency } from '../recurrence';
import {
  type RecurringRule,
  useDeleteRecurringTransaction,
  useRecurringTransactions,
} from '../recurring';
import { AddButton } from './AddButton';

type Open = { name: 'editor'; rule?: RecurringRule } | { name: 'delete'; rule: RecurringRule };

export function RecurringSection() {
  const { t } = useTranslation();
  const { data: rules = [] } = useRecurringTransactions();
  const { data: accounts = [] } = useFinanceAccounts();
  const remove = useDeleteRecurringTransaction();
  const [open, setOpen] = useState<Open>();
  const close = () => setOpen(undefined);

  return (
    <SettingsCard title={t('financeSettings.recurringTx')}>
      <div className="flex items-center justify-between gap-3 p-4">
        <p className="text-sm text-on-surface-variant">
          {rules.length === 0 ? t('financeSettings.noRecurring') : t('financeForms.rule.subtitle')}
        </p>
        <AddButton onPress={() => setOpen({ name: 'editor' })}>
          {t('financeSettings.add')}
        </AddButton>
      </div>
      {rules.map((rule) => (
        <RuleRow
          key={rule.id}
          rule={rule}
          currency={accounts.find(({ id }) => id === rule.account_id)?.currency}
          onEdit={() => setOpen({ name: 'editor', rule })}
          onDelete={() => setOpen({ name: 'delete', rule })}
        />
      ))}
      {open?.name === 'editor' && <RecurringEditor rule={open.rule} onClose={close} />}
      {open?.name === 'delete' && (
        <DeleteDialog
          title={t('financeSettings.deleteRecurringTitle')}
          message={t('financeSettings.deleteRecurringMsg')}
          onDelete={() => remove.mutateAsync(open.rule.id)}
          onClose={close}
        />
      )}
    </SettingsCard>
  );
}

interface RuleRowProps {
  rule: RecurringRule;
  currency: string | undefined;
  onEdit: () => void;
  onDelete: () => void;
}

function RuleRow({ rule, currency, onEdit, onDelete }: RuleRowProps) {
  const { t, language } = useTranslation();
  const { title, frequency, next_run_date, amount, type, is_active } = rule;
  const next = is_active
    ? t('financeForms.rule.next').replace('{date}', formatDisplayDate(next_run_date, language))
    : t('financeForms.rule.ended');

  return (
    <div className="flex items-center py-2 pr-2 pl-4">
      <div className="min-w-0 flex-1">
        <div className="flex flex-wrap items-baseline justify-between gap-x-3">
          <span className="min-w-0 font-medium wrap-anywhere">{title}</span>
          <span
            className={`font-semibold tabular-nums ${type === 'income' ? 'text-success' : 'text-error'}`}
          >
            {formatCurrency(amount, currency, language)}
          </span>
        </div>
        <p className="text-sm text-on-surface-variant">
          {t(frequencyTexts[frequency as Frequency])} • {next}
        </p>
      </div>
      <RowButton icon="edit" label={`${t('common.edit')}: ${title}`} onPress={onEdit} />
      <RowButton icon="delete" label={`${t('common.delete')}: ${title}`} onPress={onDelete} />
    </div>
  );
}

interface RowButtonProps {
  icon: string;
  label: string;
  onPress: () => void;
}

function RowButton({ icon, label, onPress }: RowButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      onClick={onPress}
      className="flex size-11 shrink-0 items-center justify-center rounded-full text-on-surface-variant transition-colors hover:bg-surface-container"
    >
      <Icon name={icon} size={20} />
    </button>
  );
}
