import type { ReactNode } from 'react';
import { reasonFor } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from './ConfirmationModal';
import { useRunOnce } from './useRunOnce';
import type { CloseSheet } from './useSheet';

interface DeleteDialogProps {
  title: ReactNode;
  message?: ReactNode;
  /** "Delete" unless given. */
  confirmText?: string;
  requireTypedWord?: string;
  /** The dialog closes when the promise resolves, and stays open with a notice when it rejects. */
  onDelete: () => Promise<unknown>;
  onClose: CloseSheet;
}

/** The row leaves its list first, so that the closing dialog doesn't give the focus to a button of it. */
const listUpdate = () => new Promise<void>((resolve) => setTimeout(resolve));

/** Asks before something is deleted for good. It is open as long as it is mounted. */
export function DeleteDialog({ onDelete, onClose, ...texts }: DeleteDialogProps) {
  const { t } = useTranslation();
  const { run, isRunning } = useRunOnce((error) =>
    showError(t(reasonFor(error) ?? 'common.controls.deleteFailed')),
  );
  return (
    <ConfirmationModal
      {...texts}
      isOpen
      isBusy={isRunning}
      onClose={onClose}
      onConfirm={() => void run(() => onDelete().then(listUpdate).then(onClose))}
    />
  );
}
