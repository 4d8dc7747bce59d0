import { useId } from 'react';
import { type ConflictChoice, type SyncConflict, useOfflineStore } from '@/core/offline';
import { type Translate, useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';

const CHOICES = ['Server', 'Merge', 'Local'] as const;

function displayName(t: Translate, table: string): string {
  switch (table) {
    case 'finance_transactions':
      return t('modules.finance', 'Finanzas (Transacciones)');
    case 'finance_accounts':
      return t('modules.finance', 'Finanzas (Cuentas)');
    case 'finance_budgets':
      return t('modules.finance', 'Finanzas (Presupuestos)');
    case 'calendar_events':
      return t('modules.calendar', 'Calendario (Eventos)');
    case 'academic_subjects':
      return t('modules.academic', 'Académico (Materias)');
    case 'academic_grades':
      return t('modules.academic', 'Académico (Calificaciones)');
    case 'recipes':
      return t('modules.recipes', 'Recetas');
    default:
      return table;
  }
}

/** Asks which version to keep, one conflict after the other; only a choice closes it. */
export default function ConflictDialog() {
  const conflict = useOfflineStore((state) => state.conflicts[0]);
  return conflict ? <Question key={conflict.id} conflict={conflict} /> : null;
}

function Question({ conflict }: { conflict: SyncConflict }) {
  const { t } = useTranslation();
  const resolveConflict = useOfflineStore((state) => state.resolveConflict);
  const id = useId();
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
          {t('common.sync.conflictDesc').replace('{table}', displayName(t, conflict.table))}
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
