import { useId } from 'react';
import { discardWrite, useOfflineStore } from '@/core/offline';
import { nameOfWrite } from '@/core/offline/names';
import type { OfflineOperation } from '@/core/offline/operation';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';

/**
 * Asks whether to discard a write on which the database keeps failing. The dialog may open while its user is
 * typing, so its first button keeps the write, and so does closing it.
 */
export function StuckWriteDialog({ op }: { op: OfflineOperation }) {
  const { t } = useTranslation();
  const id = useId();
  const keep = () => useOfflineStore.getState().setStuckKept([op.id], true);

  return (
    <DialogFrame onClose={keep} labelledBy={`${id}-title`} describedBy={`${id}-text`}>
      <div className="sync-conflict flex flex-col items-center px-6 pt-8 pb-6 text-center">
        <span className="mb-4 flex size-16 items-center justify-center rounded-full bg-warning/15 text-warning">
          <Icon name="sync_problem" size={32} />
        </span>
        <h2 id={`${id}-title`} className="text-xl font-bold">
          {t('common.sync.stuckTitle')}
        </h2>
        <p id={`${id}-text`} className="mt-2 text-on-surface-variant wrap-anywhere">
          {t('common.sync.stuckDesc', { table: nameOfWrite(op, t) })}
        </p>
        <div className="mt-6 flex w-full flex-col gap-3">
          <PrimaryButton onClick={keep}>{t('common.sync.stuckKeep')}</PrimaryButton>
          <PrimaryButton variant="secondary" onClick={() => void discardWrite(op)}>
            {t('common.sync.stuckDiscard')}
          </PrimaryButton>
        </div>
      </div>
    </DialogFrame>
  );
}
