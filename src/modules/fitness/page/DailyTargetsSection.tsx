/*
 * Lists the daily targets, which can be ticked, edited, deleted or added. The section passes its
 * query to ListState, which gets both the empty state and the function that draws the rows. Each
 * TargetRow calls the hooks for ticking and removing itself, while adding and editing go up to the
 * caller through onEdit.
 */
import { showToast } from '@/core/notices';
import { useTranslation } from '@/core/texts';
import { AddButton } from '@/ui/AddButton';
import { EmptyState } from '@/ui/EmptyState';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { ListState } from '@/ui/ListState';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { type FitnessTarget, useFitnessTargets, useToggleFitnessTarget } from '../data/targets';
import { showSaveFailed } from './selectedDay';
import { Tick } from './Tick';
import { useTargetRemoval } from './useTargetRemoval';

/** `onEdit` without a target asks for a new one. */
export function DailyTargetsSection({ onEdit }: { onEdit: (target?: FitnessTarget) => void }) {
  const { t } = useTranslation();
  const targets = useFitnessTargets();
  // A deleted row takes its focused button with it, so the heading is there to receive the focus.
  // Its tabIndex of -1 lets code focus it without adding a stop to the Tab order. The count is 0
  // until the data has loaded.
  const heading = useFocusAfterRemoval<HTMLHeadingElement>(targets.data?.length ?? 0);
  return (
    <section aria-label={t('fitness.dailyTargets')}>
      <div className="mb-3 flex flex-wrap items-center justify-between gap-2">
        <h2 ref={heading} tabIndex={-1} className="text-lg font-semibold outline-none">
          {t('fitness.dailyTargets')}
        </h2>
        <AddButton onPress={() => onEdit()}>{t('fitness.addTarget')}</AddButton>
      </div>
      <ListState
        query={targets}
        empty={
          <EmptyState
            icon="flag"
            title={t('fitnessPage.noTargetsTitle')}
            description={t('fitness.noTargets')}
            retryText={t('fitness.addTarget')}
            onRetry={() => onEdit()}
          />
        }
      >
        {(rows) => (
          <ul className="space-y-2">
            {rows.map((target) => (
              <TargetRow key={target.id} target={target} onEdit={() => onEdit(target)} />
            ))}
          </ul>
        )}
      </ListState>
    </section>
  );
}

/**
 * The tick, the text and the delete button are separate controls side by side, so pressing the
 * text opens the editor and doesn't change the tick.
 */
function TargetRow({ target, onEdit }: { target: FitnessTarget; onEdit: () => void }) {
  const { t } = useTranslation();
  const toggle = useToggleFitnessTarget();
  const { remove, isRemoving } = useTargetRemoval();
  // These are the values of the current render, and flip relies on that for completed.
  const { id, title, subtitle, completed } = target;

  // Completed keeps its old value throughout, even after the await. An open target sends true and
  // then shows the message; a finished one sends false and stays silent.
  const flip = async () => {
    // A failed save rejects here, which skips the message and reaches the catch at the call, where
    // showSaveFailed takes over.
    await toggle.mutateAsync({ id, completed: !completed });
    if (!completed) showToast({ message: t('fitness.targetAchieved'), icon: 'done' });
  };

  return (
    <li className="control-card flex flex-wrap items-center justify-end gap-2 p-2">
      <Tick label={title} checked={completed} onChange={() => void flip().catch(showSaveFailed)} />
      <button
        type="button"
        onClick={onEdit}
        className="min-h-11 max-w-full flex-1 basis-24 rounded-xl text-left"
      >
        <span
          className={`block font-medium ${completed ? 'text-on-surface-variant line-through' : ''}`}
        >
          {title}
        </span>
        {subtitle && <span className="block text-sm text-on-surface-variant">{subtitle}</span>}
      </button>
      <IconButton
        icon="delete"
        label={t('common.delete')}
        disabled={isRemoving}
        onPress={() => remove(id)}
        onClickCapture={ignoreSecondPress}
      />
    </li>
  );
}
