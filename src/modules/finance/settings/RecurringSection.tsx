/*
 * Lists the recurring rules and opens the editor or the delete dialog for them. One sheet state
 * holds which of the two is open and for which rule, so they can't be open together. The rows come
 * from the rules query, but their account comes from accountOf, which prefers the current accounts
 * to the copy inside the rule. While the rules have no data, QueryFallback stands in for the rows.
 */
import { formatCurrency, formatDisplayDate } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { AddButton } from '@/ui/AddButton';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { HeaderActionButton } from '@/ui/HeaderActionButton';
import { QueryFallback } from '@/ui/ListState';
import { SettingsCard } from '@/ui/SettingsCard';
import { useSheet } from '@/ui/useSheet';
import { type FinanceAccount, useFinanceAccounts } from '../data/accounts';
import {
  type RecurringRule,
  useDeleteRecurringTransaction,
  useRecurringRun,
  useRecurringTransactions,
} from '../data/recurring';
import { RecurringEditor } from '../editors/RecurringEditor';
import { type Frequency, frequencyTexts, isRunning } from '../rules/recurrence';

/**
 * An editor without a rule is for a new one, as the add button opens it. The delete dialog can't
 * do without a rule, since it needs the id.
 */
type Open = { name: 'editor'; rule?: RecurringRule } | { name: 'delete'; rule: RecurringRule };

export function RecurringSection() {
  const { t } = useTranslation();
  const query = useRecurringTransactions();
  const rules = query.data;
  // Undefined and empty mean different things to accountOf. Before the list arrives, the rule's
  // copy keeps its own is_active; once the list is there and lacks the account, the copy is marked
  // inactive, and its currency can still be shown.
  const accounts = useFinanceAccounts().data;
  const remove = useDeleteRecurringTransaction();
  // So that the list shows no payment as the next one that is due already.
  useRecurringRun(Boolean(accounts?.length));
  const [open, setOpen, close] = useSheet<Open>();

  return (
    <SettingsCard title={t('financeSettings.recurringTx')}>
      <div className="flex flex-wrap items-center justify-between gap-3 p-4 *:first:flex-1 *:first:basis-32">
        <p className="text-sm text-on-surface-variant">
          {rules?.length === 0 ? t('financeSettings.noRecurring') : t('financeForms.rule.subtitle')}
        </p>
        <AddButton onPress={() => setOpen({ name: 'editor' })}>
          {t('financeSettings.add')}
        </AddButton>
      </div>
      {!rules && (
        <div className="p-4">
          <QueryFallback query={query} />
        </div>
      )}
      {rules?.map((rule) => (
        <RuleRow
          key={rule.id}
          rule={{ ...rule, account: accountOf(rule, accounts) }}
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

/** The rule's own copy may be from before the account was deleted. */
const accountOf = ({ account_id, account }: RecurringRule, open: FinanceAccount[] | undefined) =>
  open?.find(({ id }) => id === account_id) ??
  (account && { ...account, is_active: !open && account.is_active });

interface RuleRowProps {
  rule: RecurringRule;
  onEdit: () => void;
  onDelete: () => void;
}

/**
 * Expects the rule with the account that accountOf chose: isRunning receives it, and the amount is
 * formatted in its currency. The callbacks hold the rule as the query gave it, so the editor
 * doesn't get the replaced account.
 */
function RuleRow({ rule, onEdit, onDelete }: RuleRowProps) {
  const { t, language } = useTranslation();
  const { title, frequency, next_run_date, amount, type, account } = rule;
  // A rule that no longer runs shows that it has ended, whatever date next_run_date holds.
  const next = isRunning(rule)
    ? t('financeForms.rule.next', { date: formatDisplayDate(next_run_date, language) })
    : t('financeForms.rule.ended');

  return (
    <div className="flex flex-wrap items-center justify-end py-2 pr-2 pl-4">
      <div className="min-w-0 flex-1 basis-36">
        <div className="flex flex-wrap items-baseline justify-between gap-x-3">
          <span className="min-w-0 font-medium wrap-anywhere">{title}</span>
          <span
            className={`font-semibold whitespace-nowrap tabular-nums ${type === 'income' ? 'text-success' : 'text-error'}`}
          >
            {formatCurrency(amount, account?.currency, language)}
          </span>
        </div>
        <p className="text-sm text-on-surface-variant">
          {t(frequencyTexts[frequency as Frequency])} • {next}
        </p>
      </div>
      <HeaderActionButton
        icon="edit"
        label={`${t('common.edit')}: ${title}`}
        onPress={onEdit}
        className="text-on-surface-variant"
      />
      <HeaderActionButton
        icon="delete"
        label={`${t('common.delete')}: ${title}`}
        onPress={onDelete}
        className="text-on-surface-variant"
      />
    </div>
  );
}
