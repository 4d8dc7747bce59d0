import { useId } from 'react';
import { type ConflictChoice, type SyncConflict, useOfflineStore } from '@/core/offline';
import { type TextKey, useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';

const CHOICES = ['Server', 'Merge', 'Local'] as const;

const names: Record<string, TextKey> = {
  finance_transactions: 'modules.finance',
  finance_accounts: 'modules.accounts',
  finance_budgets: 'modules.budgets',
  calendar_events: 'modules.calendar',
  academic_subjects: 'modules.academic',
  academic_grades: 'modules.grades',
  recipes: 'modules.recipes',
};

/** Asks which version to keep, one conflict after the other; only a choice closes it. */
export default function ConflictDialog() {
  const conflict = useOfflineStore((state) => state.conflicts[0]);
  return conflict ? <Question key={conflict.id} conflict={conflict} /> : null;
}

function Question({ conflict }: { conflict: SyncConflict }) {
  const { t } = useTranslation();
  const resolveConflict = useOfflineStore((state) => state.resolveConflict);
  const id = useId();
  const key = names[conflict.table];
  const name = key ? t(key, conflict.table) : conflict.table;
  const choose = (choice: ConflictChoice) => () => void resolveConflict(conflict.id, choice);

  return (
    <DialogFrame labelledBy={`${id}-title`} describedBy={`${id}-text`}>
      <div className="sync-conflict flex flex-col items-center px-6 pt-8 pb-4 text-center">
        <span className="mb-4 flex size-16 items-center justify-center rounded-full bg-warning/15 text-warning">
          <Icon name="sync_problem" size={32} />
        </span>
        <h2 id={`${id}-title`} className="text-xl font-bold">
          {t('common.sync.conflictTitle')}
        </h2>
        <p id={`${id}-text`} className="mt-2 text-on-surface-variant">
          {t('common.sync.conflictDesc', { table: name })}
        </p>
        <dl className="mt-5 w-full rounded-2xl bg-surface-container p-4 text-left text-sm">
          {CHOICES.map((choice) => (
            <div key={choice} className="not-first:mt-3">
              <dt className="font-semibold">{t(`common.sync.option${choice}`)}</dt>
              <dd className="mt-0.5 text-on-surface-variant">
                {t(`common.sync.option${choice}Desc`)}
              </dd>
            </div>
          ))}
        </dl>
        <div className="mt-6 flex w-full flex-wrap gap-3 *:flex-1 *:px-3! *:whitespace-nowrap">
          <PrimaryButton variant="secondary" onClick={choose('server')}>
            {t('common.sync.useServer')}
          </PrimaryButton>
          <PrimaryButton onClick={choose('merge')}>{t('common.sync.useMerge')}</PrimaryButton>
        </div>
        <button
          type="button"
          onClick={choose('local')}
          className="mt-2 min-h-11 rounded-full px-4 text-sm font-semibold text-on-surface-variant hover:bg-surface-container"
        >
          {t('common.sync.useLocal')}
        </button>
      </div>
    </DialogFrame>
  );
}
