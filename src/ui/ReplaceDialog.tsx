import type { ReactNode } from 'react';
import { reasonFor } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from './ConfirmationModal';
import { useRunOnce } from './useRunOnce';
import type { CloseSheet } from './useSheet';

interface ReplaceDialogProps {
  title: ReactNode;
  /** What would be gone. */
  children: ReactNode;
  /** The dialog closes when the promise has settled. */
  onReplace: () => Promise<unknown>;
  onClose: CloseSheet;
}

/** Asks before a save replaces something that its user may not have seen. */
export function ReplaceDialog({ title, children, onReplace, onClose }: ReplaceDialogProps) {
  const { t } = useTranslation();
  const { run, isRunning } = useRunOnce((error) =>
    showError(t(reasonFor(error) ?? 'common.controls.saveFailed')),
  );
  return (
    <ConfirmationModal
      isOpen
      isBusy={isRunning}
      icon="sync_problem"
      title={title}
      message={<div className="space-y-2 break-words whitespace-pre-line">{children}</div>}
      confirmText={t('common.controls.replace')}
      onConfirm={() => void run(() => onReplace().finally(onClose))}
      onClose={onClose}
    />
  );
}
