/*
 * Asks for confirmation before a semester is archived or deleted, then runs the mutation. The
 * parent mounts a dialog to open it and unmounts it in onClose. Archiving handles its own busy
 * state and failures here, while deleting leaves that to DeleteDialog.
 */
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { useRunOnce } from '@/ui/useRunOnce';
import type { CloseSheet } from '@/ui/useSheet';
import { showSaveFailure } from '../data/notices';
import { type Semester, useArchiveSemester, useDeleteSemester } from '../data/semesters';

interface SemesterDialogProps {
  semester: Semester;
  onClose: CloseSheet;
}

interface ArchiveDialogProps extends SemesterDialogProps {
  title: string;
  message: string;
  /**
   * Runs after the archive has succeeded and before the dialog closes; cancelling doesn't call it.
   */
  onArchived?: () => void;
}

export function ArchiveSemesterDialog(props: ArchiveDialogProps) {
  const { semester, title, message, onArchived, onClose } = props;
  const { t } = useTranslation();
  const archive = useArchiveSemester();
  const { run, isRunning } = useRunOnce(showSaveFailure);
  const confirm = async () => {
    // If this rejects, neither callback runs: the dialog stays open and showSaveFailure reports
    // the error.
    await archive.mutateAsync(semester.id);
    onArchived?.();
    onClose();
  };
  return (
    <ConfirmationModal
      isOpen
      icon="inventory_2"
      title={title}
      message={`${message} ${t('academic.archivedSemestersDesc')}`}
      confirmText={t('common.archive')}
      isBusy={isRunning}
      onConfirm={() => void run(confirm)}
      onClose={onClose}
    />
  );
}

/**
 * Returns the mutation's promise to DeleteDialog, so that dialog can follow the outcome. The toast
 * is chained to success, and a rejection passes through unhandled here.
 */
export function DeleteSemesterDialog({ semester, onClose }: SemesterDialogProps) {
  const { t } = useTranslation();
  const remove = useDeleteSemester();
  return (
    <DeleteDialog
      title={t('academicSettings.deleteTitle')}
      message={t('academicSettings.deleteMessage', { name: semester.name })}
      onDelete={() =>
        remove
          .mutateAsync(semester.id)
          .then(() => showToast({ message: t('academic.semesterDeleted') }))
      }
      onClose={onClose}
    />
  );
}
