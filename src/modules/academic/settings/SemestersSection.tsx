/*
 * Lists the semesters in two cards, active and archived, and starts what can be done with each.
 * Editing swaps a row for a form in the same place, archiving and deleting open a dialog, and
 * restoring runs directly. The lists come from one query, split by is_archived, so a semester
 * changes cards when the query's data changes. Draft dates are empty strings and stored ones are
 * null; SemesterForm and toRow convert between the two.
 */
import type { ReactNode } from 'react';
import { showFailure } from '@/core/notices/failure';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { QueryFallback } from '@/ui/ListState';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { SettingsCard, SettingsRow } from '@/ui/SettingsCard';
import { useDraft } from '@/ui/useDraft';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useRunOnce } from '@/ui/useRunOnce';
import { type CloseSheet, useSheet } from '@/ui/useSheet';
import { showSaveFailure } from '../data/notices';
import {
  type Semester,
  useRestoreSemester,
  useSemestersQuery,
  useUpdateSemester,
} from '../data/semesters';
import { formatLocalDate } from '../rules/dates';
import { ArchiveSemesterDialog, DeleteSemesterDialog } from '../shared/SemesterDialogs';
import { type SemesterDraft, SemesterFields } from '../shared/SemesterFields';

export function SemestersSection() {
  const { t } = useTranslation();
  const semesters = useSemestersQuery();
  const restore = useRestoreSemester();
  // Shared by all the restore buttons, since the hook is called once for the section and not once
  // per row.
  const { run } = useRunOnce(showSaveFailure);
  // Just the id is kept, so the form receives the semester from the current list. The two dialogs
  // below keep the semester object itself, as it was when its button was pressed.
  const [editedId, edit, stopEditing] = useSheet<string>();
  const [toArchive, askToArchive, closeArchive] = useSheet<Semester>();
  const [toDelete, askToDelete, closeDelete] = useSheet<Semester>();

  // The empty fallback is needed because the focus hook below reads the lengths before the data
  // has loaded. That hook can't move below the early return: React needs the same hooks in each
  // render.
  const active = semesters.data?.filter((semester) => !semester.is_archived) ?? [];
  const archived = semesters.data?.filter((semester) => semester.is_archived) ?? [];
  // Watches three counts. An open form counts as 1, so closing it lowers a count just as archiving
  // or deleting a semester does, and the focus has somewhere to go when the pressed button
  // disappears. The tabIndex of -1 on the div lets it take that focus.
  const section = useFocusAfterRemoval<HTMLDivElement>(
    active.length,
    archived.length,
    editedId ? 1 : 0,
  );

  // Tests for data and not for an error, so lists that are already loaded stay on screen if a
  // later refetch fails.
  if (!semesters.data) return <QueryFallback query={semesters} />;
  return (
    <div ref={section} tabIndex={-1} className="space-y-6 outline-none">
      <SettingsCard title={t('academicSettings.mySemesters')}>
        {active.length === 0 && (
          <p className="p-4 text-on-surface-variant">{t('academicSettings.noActiveSemesters')}</p>
        )}
        {active.map((semester) =>
          semester.id === editedId ? (
            <SemesterForm key={semester.id} semester={semester} onClose={stopEditing} />
          ) : (
            <SemesterRow key={semester.id} semester={semester}>
              <IconButton icon="edit" label={t('common.edit')} onPress={() => edit(semester.id)} />
              <IconButton
                icon="archive"
                label={t('common.archive')}
                onPress={() => askToArchive(semester)}
              />
            </SemesterRow>
          ),
        )}
      </SettingsCard>
      {archived.length > 0 && (
        <SettingsCard title={t('academicSettings.archivedSemesters')}>
          {archived.map((semester) => (
            <SemesterRow key={semester.id} semester={semester}>
              <PillButton
                tone="plain"
                icon="unarchive"
                onClick={() => void run(() => restore.mutateAsync(semester.id))}
              >
                <span className="max-sm:sr-only">{t('academicSettings.restore')}</span>
              </PillButton>
              <IconButton
                icon="delete"
                variant="danger"
                label={t('common.delete')}
                onPress={() => askToDelete(semester)}
              />
            </SemesterRow>
          ))}
        </SettingsCard>
      )}
      {toArchive && (
        <ArchiveSemesterDialog
          semester={toArchive}
          title={t('academicSettings.archiveQuestion')}
          message={t('academicSettings.archiveMessageCurrent')}
          onClose={closeArchive}
        />
      )}
      {toDelete && <DeleteSemesterDialog semester={toDelete} onClose={closeDelete} />}
    </div>
  );
}

/**
 * The row for both cards; the buttons come in as children, and an archived semester has its name
 * struck through.
 */
function SemesterRow({ semester, children }: { semester: Semester; children: ReactNode }) {
  const { t } = useTranslation();
  // Each date falls back by itself, so a semester with just a start still shows it, followed by
  // the text for a missing date.
  const span = [semester.start_date, semester.end_date]
    .map((day) => formatLocalDate(day) || t('academicSettings.noDate'))
    .join(' - ');
  return (
    <SettingsRow
      title={semester.is_archived ? <s>{semester.name}</s> : semester.name}
      description={span}
    >
      <span className="-mr-2 flex">{children}</span>
    </SettingsRow>
  );
}

/**
 * A cleared date input gives an empty string, which is stored as null to mean no date.
 */
const toRow = ({ name, start_date, end_date }: SemesterDraft) => ({
  name,
  start_date: start_date || null,
  end_date: end_date || null,
});

/**
 * Edits a draft, so the row's data stays untouched until the update succeeds, and cancelling
 * simply drops the draft.
 */
function SemesterForm({ semester, onClose }: { semester: Semester; onClose: CloseSheet }) {
  const { t } = useTranslation();
  const update = useUpdateSemester();
  // Null dates become empty strings, because a controlled input needs a string; toRow turns them
  // back.
  const [draft, set, changes] = useDraft<SemesterDraft>({
    name: semester.name,
    start_date: semester.start_date ?? '',
    end_date: semester.end_date ?? '',
  });
  const { run, isRunning } = useRunOnce((error) =>
    showFailure(t('academic.errorSavingSemester'), error),
  );
  const save = async () => {
    // The id and `seen` follow the spread, so nothing from the draft can replace them. `seen` is
    // the semester as this form was given it, passed along with the changes.
    await update.mutateAsync({ ...changes(toRow), id: semester.id, seen: semester });
    // Reached only when the update succeeds; after a failure the form stays open with what was
    // typed.
    onClose();
  };

  return (
    <form
      noValidate
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        void run(save);
      }}
      className="flex animate-fade-in flex-col gap-3 p-4"
    >
      <SemesterFields value={draft} onChange={(fields) => set(fields)} />
      <div className="flex flex-wrap gap-3 *:flex-1 *:px-3">
        <PrimaryButton variant="secondary" onClick={onClose}>
          {t('common.cancel')}
        </PrimaryButton>
        <PrimaryButton type="submit" loading={isRunning}>
          {t('common.save')}
        </PrimaryButton>
      </div>
    </form>
  );
}
