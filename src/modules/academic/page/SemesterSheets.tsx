/*
 * Holds the sheet that creates a semester and the sheet that lists archived ones. Creating saves
 * the caller's draft with an id made here, then hands that id back so the new semester can be
 * chosen. The archived list is filtered from the semesters passed in, so a restored or deleted row
 * leaves once that list updates. Restoring runs inside the row itself, while deleting first opens
 * a confirmation over the sheet.
 */
import { useState } from 'react';
import { randomUuid } from '@/core/ids';
import { showFailure } from '@/core/notices/failure';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { SaveButton } from '@/ui/SaveButton';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { showSaveFailure } from '../data/notices';
import { type Semester, useAddSemester, useRestoreSemester } from '../data/semesters';
import { semesterColor } from '../rules/colors';
import { daysUntilPurge } from '../rules/semesters';
import { Note } from '../shared/Section';
import { DeleteSemesterDialog } from '../shared/SemesterDialogs';
import { type SemesterDraft, SemesterFields } from '../shared/SemesterFields';

interface AddSemesterProps extends SheetProps {
  /** Kept by the page, so that it outlasts the sheet. */
  draft: SemesterDraft;
  onChange: (draft: SemesterDraft) => void;
  semesterCount: number;
  onAdded: (id: string) => void;
}

export function AddSemesterModal(props: AddSemesterProps) {
  const { draft, onChange, semesterCount, onAdded, onClose } = props;
  const { t } = useTranslation();
  // Made once per opening and kept across renders, so a second try after a failed save sends the
  // same id instead of a new one.
  const [id] = useState(randomUuid);
  const add = useAddSemester();

  // The steps after the await run only if the save succeeds. On failure the sheet stays open with
  // its draft, nothing is chosen, and the rejection goes to the save button's onError.
  const save = async () => {
    // The colour follows from the number of semesters there are before this one is added.
    await add.mutateAsync({ ...draft, id, color: semesterColor(semesterCount) });
    onAdded(id);
    showToast({ message: t('academic.semesterCreated') });
    onClose();
  };

  return (
    <Sheet closesUnasked title={t('academic.addSemester')} onClose={onClose}>
      <SemesterFields value={draft} onChange={onChange} />
      <SaveButton
        disabled={!draft.name || !draft.start_date || !draft.end_date}
        onPress={save}
        onError={(error) => showFailure(t('academic.errorSavingSemester'), error)}
      >
        {t('academic.saveSemester')}
      </SaveButton>
    </Sheet>
  );
}

export function ArchivedSemestersModal({
  semesters,
  onClose,
}: SheetProps & { semesters: Semester[] }) {
  const { t } = useTranslation();
  // Holds the semester whose deletion is being confirmed; it is undefined while no dialog is open.
  const [doomed, askToDelete, stopAsking] = useSheet<Semester>();
  const archived = semesters.filter((semester) => semester.is_archived);
  // Given the number of rows, so that a drop in it can move the focus, which would otherwise be
  // lost with the button of the removed row. The list has tabIndex -1 so that it can take focus
  // from code without becoming a tab stop.
  const list = useFocusAfterRemoval<HTMLDivElement>(archived.length);

  return (
    <Sheet
      title={t('academic.archivedSemestersTitle')}
      subtitle={t('academic.archivedSemestersDesc')}
      onClose={onClose}
    >
      <div ref={list} tabIndex={-1} className="flex flex-col gap-4 outline-none">
        {archived.length === 0 && <Note>{t('academic.noArchivedSemesters')}</Note>}
        {archived.map((semester) => (
          <ArchivedRow
            key={semester.id}
            semester={semester}
            onDelete={() => askToDelete(semester)}
          />
        ))}
      </div>
      {doomed && <DeleteSemesterDialog semester={doomed} onClose={stopAsking} />}
    </Sheet>
  );
}

/**
 * Inclusive: a row with 7 days left is already shown in bold and in the error colour, one with 8
 * is not.
 */
const WARNING_DAYS = 7;

function ArchivedRow({ semester, onDelete }: { semester: Semester; onDelete: () => void }) {
  const { t } = useTranslation();
  const restore = useRestoreSemester();
  // Belongs to the single row, so restoring one semester disables its own restore button and
  // leaves the other rows usable.
  const { run, isRunning } = useRunOnce(showSaveFailure);
  const days = daysUntilPurge(semester, Date.now());
  // Only exactly 1 takes the singular. The unit goes unused at 0, where the text says that
  // deletion is today.
  const unit = t(days === 1 ? 'academic.daySingular' : 'academic.dayPlural');
  // The toast waits for the restore, so a failed one shows no success message.
  const bringBack = async () => {
    await restore.mutateAsync(semester.id);
    showToast({ message: t('academic.semesterUnarchived') });
  };

  return (
    <div className="control-card flex items-center gap-1 py-2 pr-2 pl-4">
      <div className="min-w-0 flex-1 text-on-surface-variant">
        <p className="truncate font-semibold line-through">{semester.name}</p>
        <p className={`text-sm ${days <= WARNING_DAYS ? 'font-bold text-error' : ''}`}>
          {days === 0 ? t('academic.deletedToday') : t('academic.deletesInDays', { days, unit })}
        </p>
      </div>
      <IconButton
        icon="restore"
        variant="tonal"
        label={t('academic.restoreSemester')}
        disabled={isRunning}
        onPress={() => void run(bringBack)}
      />
      <IconButton
        icon="delete_forever"
        variant="danger"
        label={t('academic.deleteSemesterForever')}
        onPress={onDelete}
      />
    </div>
  );
}
