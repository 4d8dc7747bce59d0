/*
 * Shows one subject's grades in a detail sheet: the summary, a dismissible tutorial, and the list
 * of cuts with its forms. The cuts are filtered from the grades once per render and handed to the
 * summary, the list and the forms, so these agree with each other. A single form state decides
 * what is open: adding puts a form above the list, while editing replaces the list. Deleting and
 * creating the default cuts are handled inside the list.
 */
import { Fragment, type MouseEvent, useEffect, useRef, useState } from 'react';
import { readLocal, writeLocal } from '@/core/device/localValues';
import { useTranslation } from '@/core/texts';
import { DeleteDialog } from '@/ui/DeleteDialog';
import { IconButton } from '@/ui/IconButton';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { useSheet } from '@/ui/useSheet';
import { type Grade, useAddGrades, useDeleteGrade } from '../data/grades';
import { showSaveFailure } from '../data/notices';
import { useGradingScale } from '../data/preferences';
import type { Subject } from '../data/subjects';
import { cutsOf } from '../rules/grades';
import { fixed, percentage } from '../rules/numbers';
import { type DetailActions, DetailSheet } from '../shared/DetailSheet';
import { Note, Section } from '../shared/Section';
import { AddCutForm, CutNotice, EditCutsForm, toCut } from './CutForms';
import { defaultCuts } from './GradeLines';
import { GradeSummary, gradeColor } from './GradeSummary';

interface SubjectGradesProps extends DetailActions {
  subject: Subject;
  grades: Grade[];
}

export function SubjectGradesModal({ subject, grades, ...actions }: SubjectGradesProps) {
  const { t } = useTranslation();
  // Undefined while no form is open, which is what brings the add button back.
  const [form, openForm, closeForm] = useSheet<'add' | 'edit'>();
  const cuts = cutsOf(subject.id, grades);
  const editButton = useRef<HTMLButtonElement>(null);
  // The work is in the cleanup, which runs when an open form closes or gives way to the other. By
  // then React has committed the new buttons, so the ref points at the edit button that has just
  // come back. When going from adding to editing there is no such button, the ref is null and
  // nothing is focused.
  useEffect(() => (form ? () => editButton.current?.focus() : undefined), [form]);

  // The edit button stays while a cut is being added, so one can go straight to editing. In edit
  // mode the section gets neither button.
  const buttons = (
    <div className="flex gap-2">
      <IconButton
        icon="edit"
        variant="tonal"
        label={t('academic.editMode')}
        ref={editButton}
        onPress={() => openForm('edit')}
      />
      {!form && (
        <IconButton
          icon="add"
          variant="filled"
          label={t('academic.addGrade')}
          onPress={() => openForm('add')}
        />
      )}
    </div>
  );

  return (
    <DetailSheet
      {...actions}
      color={subject.color}
      title={subject.name}
      tag={t('academic.gradesBreakdown')}
    >
      <GradeSummary subjectName={subject.name} cuts={cuts} />
      <Tutorial />
      <Section
        title={t('academic.registeredGrades')}
        counts={[cuts.length, Number(cuts.length === 0)]}
        action={form !== 'edit' && buttons}
      >
        {form === 'add' && <AddCutForm subject={subject} cuts={cuts} onClose={closeForm} />}
        {form === 'edit' ? (
          <EditCutsForm subject={subject} cuts={cuts} onClose={closeForm} />
        ) : (
          <CutList subject={subject} cuts={cuts} />
        )}
      </Section>
    </DetailSheet>
  );
}

/**
 * Names the stored value on this device; under another name the tutorial would return for those
 * who have hidden it.
 */
const TUTORIAL_KEY = 'hide_grades_tutorial';

function Tutorial() {
  const { t } = useTranslation();
  // The initializer function makes React read the storage once per mount instead of on each
  // render.
  const [isShown, setShown] = useState(() => !readLocal(TUTORIAL_KEY));
  const hide = ({ currentTarget }: MouseEvent) => {
    // Focus has to move before the tutorial is hidden, because the pressed button disappears with
    // it. It goes to the nearest enclosing scroll area, without moving the scroll position.
    currentTarget.closest<HTMLElement>('[data-scrolls]')?.focus({ preventScroll: true });
    writeLocal(TUTORIAL_KEY, 'true');
    setShown(false);
  };
  if (!isShown) return null;
  return (
    <div className="rounded-2xl bg-primary/10 px-4 pt-4 pb-1">
      <Section
        icon="lightbulb"
        title={t('academic.tutorialTitle')}
        description={t('academic.tutorialDesc')}
      />
      <PillButton tone="plain" className="-mr-2 ml-auto" onClick={hide}>
        {t('common.dontShowAgain')}
      </PillButton>
    </div>
  );
}

function CutList({ subject, cuts }: { subject: Subject; cuts: Grade[] }) {
  const { t } = useTranslation();
  const { passMark } = useGradingScale();
  const addCuts = useAddGrades();
  const remove = useDeleteGrade();
  // The cut waiting for confirmation; the dialog is open for as long as this is set.
  const [doomed, askToDelete, stopAsking] = useSheet<Grade>();
  // Holds what the delete mutation resolves with. If that is a grade whose id is still in the
  // list, a notice appears below its row; if it is undefined, no notice is shown.
  const [changed, setChanged] = useState<Grade>();
  const { run, isRunning } = useRunOnce(showSaveFailure);
  // Turns each default line into a cut of this subject and sends them in one mutation. It is
  // offered only while the list is empty, and goes through run, which reports a failure and drives
  // the button's loading state.
  const addDefaults = () => addCuts.mutateAsync(defaultCuts().map((line) => toCut(line, subject)));

  // A cut without a grade shows a dash and one without a weight shows 0, so the default cuts can
  // be listed before any grade is entered.
  return (
    <>
      {cuts.length === 0 && (
        <>
          <Note>{t('academic.noGradesRegistered')}</Note>
          <PrimaryButton
            variant="secondary"
            loading={isRunning}
            onClick={() => void run(addDefaults)}
          >
            {t('academic.createDefault5Cuts')}
          </PrimaryButton>
        </>
      )}
      {cuts.map((cut) => (
        <Fragment key={cut.id}>
          <div className="control-card flex items-center gap-2 py-2 pr-1 pl-4 tabular-nums">
            <div className="min-w-0 flex-1">
              <p className="truncate font-medium">{cut.title}</p>
              <p className="text-sm text-on-surface-variant">
                {`${percentage(cut.weight ?? 0)}${t('academic.percentOfTotal')}`}
              </p>
            </div>
            <p className={`text-xl font-bold ${gradeColor(cut.average, passMark)}`}>
              {cut.average === null ? '-' : fixed(cut.average, 1)}
            </p>
            <IconButton
              icon="delete"
              size={20}
              label={t('academicPage.removeNamed', { name: cut.title })}
              onPress={() => askToDelete(cut)}
            />
          </div>
          {changed?.id === cut.id && (
            <CutNotice>{t('academicPage.grades.changed', { name: cut.title })}</CutNotice>
          )}
        </Fragment>
      ))}
      {doomed && (
        <DeleteDialog
          title={t('academic.deleteGradeTitle')}
          message={t('academic.deleteGradeMessage')}
          onDelete={async () => setChanged(await remove.mutateAsync(doomed))}
          onClose={stopAsking}
        />
      )}
    </>
  );
}
