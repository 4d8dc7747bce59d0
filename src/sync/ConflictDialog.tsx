/*
 * Asks the user about queued offline writes, one dialog at a time, straight from what the offline
 * store holds. A conflict goes before a stuck write, which comes up only when no conflict is left.
 * A choice is handed to the store, and the next entry appears once the store's lists have changed,
 * so nothing here keeps track of what has been answered.
 */
import { Suspense, useId } from 'react';
import { type ConflictChoice, type SyncConflict, useOfflineStore } from '@/core/offline';
import { nameOfTable } from '@/core/offline/names';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { Icon } from '@/ui/Icon';
import { lazyPart } from '@/ui/lazyPart';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { StuckWriteDialog } from './StuckWriteDialog';

/** This dialog comes with every page, its details only with a conflict. The choice works without them. */
const Difference = lazyPart(() => import('./ConflictDifference'));

/**
 * The capitals belong to the text keys: 'Server' makes `common.sync.optionServer` and
 * `common.sync.optionServerDesc`. The store takes the lower-case forms, which the buttons pass
 * themselves.
 */
const CHOICES = ['Server', 'Merge', 'Local'] as const;

/** Asks about queued writes that can't go on without the user, one after the other. */
export default function ConflictDialog() {
  const conflict = useOfflineStore((state) => state.conflicts[0]);
  // A write that the user has kept stays in `stuck` but is passed over. With a kept one first and
  // a new one second, the second is found.
  const stuck = useOfflineStore((state) => state.stuck.find(({ isKept }) => !isKept));
  // The key gives each conflict a fresh component, so the details read for one are not shown with
  // the next.
  if (conflict) return <Question key={conflict.id} conflict={conflict} />;
  return stuck ? <StuckWriteDialog key={stuck.op.id} op={stuck.op} /> : null;
}

/** Which version to keep; only a choice closes it. */
function Question({ conflict }: { conflict: SyncConflict }) {
  const { t } = useTranslation();
  const resolveConflict = useOfflineStore((state) => state.resolveConflict);
  const id = useId();
  // Returns the click handler, so `choose('server')` in the markup only binds the choice and sends
  // nothing while rendering.
  const choose = (choice: ConflictChoice) => () => void resolveConflict(conflict.id, choice);

  // No `onClose` is passed, as a conflict has no neutral answer. `Suspense` wraps the details
  // alone, so the buttons are there while those load.
  return (
    <DialogFrame labelledBy={`${id}-title`} describedBy={`${id}-text`}>
      <div className="sync-conflict flex flex-col items-center px-6 pt-8 text-center">
        <span className="mb-4 flex size-16 items-center justify-center rounded-full bg-warning/15 text-warning">
          <Icon name="sync_problem" size={32} />
        </span>
        <h2 id={`${id}-title`} className="text-xl font-bold">
          {t('common.sync.conflictTitle')}
        </h2>
        <p id={`${id}-text`} className="mt-2 text-on-surface-variant">
          {t('common.sync.conflictDesc', { table: nameOfTable(conflict.table, t) })}
        </p>
        <Suspense>
          <Difference conflict={conflict} />
        </Suspense>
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
        <div className="sticky bottom-0 mt-5 w-full bg-surface pt-3 pb-2">
          <div className="flex flex-wrap gap-3 *:flex-1 *:px-3! *:whitespace-nowrap">
            <PrimaryButton variant="secondary" onClick={choose('server')}>
              {t('common.sync.useServer')}
            </PrimaryButton>
            <PrimaryButton onClick={choose('merge')}>{t('common.sync.useMerge')}</PrimaryButton>
          </div>
          <button
            type="button"
            onClick={choose('local')}
            className="mt-1 min-h-11 px-3 text-sm font-semibold text-primary hover:underline"
          >
            {t('common.sync.useLocal')}
          </button>
        </div>
      </div>
    </DialogFrame>
  );
}
