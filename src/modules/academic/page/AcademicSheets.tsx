/*
 * Turns the page's one sheet value into the matching modal or dialog, so no two are mounted side
 * by side. Sheets lead to each other through open: a details sheet names its editor or its delete
 * dialog and hands its row along, and the page passes the new value back in as sheet. Rows and
 * lists come from studies, while the draft of a new semester is the only state held here. The four
 * delete names all end in one shared Deletion component.
 */
import { useState } from 'react';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { DeleteDialog } from '@/ui/DeleteDialog';
import type { CloseSheet } from '@/ui/useSheet';
import { useDeleteSubjectGrades } from '../data/grades';
import { useDeleteProject } from '../data/projects';
import { useDeleteSubjectResources } from '../data/resources';
import type { Studies } from '../data/studies';
import { type Subject, useDeleteSubject } from '../data/subjects';
import { GradeEditorModal } from '../grades/GradeEditorModal';
import { SubjectGradesModal } from '../grades/SubjectGradesModal';
import { AcademicProjectEditorModal } from '../projects/AcademicProjectEditorModal';
import { ProjectDetailsModal } from '../projects/ProjectDetailsModal';
import { ResourceEditorModal } from '../resources/ResourceEditorModal';
import { SubjectResourceFolderModal } from '../resources/SubjectResourceFolderModal';
import { ArchiveSemesterDialog } from '../shared/SemesterDialogs';
import { SubjectDetailsModal } from '../subjects/SubjectDetailsModal';
import { SubjectEditorModal } from '../subjects/SubjectEditorModal';
import type { AcademicTab, Open, OpenSheet } from './places';
import { AddSemesterModal, ArchivedSemestersModal } from './SemesterSheets';

interface AcademicSheetsProps {
  sheet: OpenSheet | undefined;
  open: Open;
  close: CloseSheet;
  studies: Studies;
  /** Of the active semester. */
  subjects: Subject[];
  semesterId: string | undefined;
  onChooseSemester: (id: string) => void;
  onTab: (tab: AcademicTab) => void;
}

/** The row as it is now; the one that was opened serves while the list doesn't have it. */
const latest = <Row extends { id: string }>(opened: Row, rows: Row[]) =>
  rows.find(({ id }) => id === opened.id) ?? opened;

/** The sheet or dialog that is open over the page. */
export function AcademicSheets(props: AcademicSheetsProps) {
  const { sheet, open, close, studies, subjects, semesterId, onChooseSemester, onTab } = props;
  const { t } = useTranslation();
  // Held here because AddSemesterModal unmounts as soon as another sheet, or none, is shown, and
  // state inside it would be lost. Text typed before closing is still there on reopening, for as
  // long as this component stays mounted.
  const [newSemester, setNewSemester] = useState({ name: '', start_date: '', end_date: '' });
  // The grade and resource editors offer the active semester's subjects, or those of all semesters
  // when it has none. With 3 in the semester and 8 overall they list the 3; with 0 in the semester
  // they list the 8.
  const offered = subjects.length > 0 ? subjects : studies.subjects;

  const leaveArchived = (archivedId: string) => {
    // The first unarchived semester in list order. The archived one is also left out by id,
    // because the list captured by this render may still hold it as unarchived.
    const next = studies.semesters.find((one) => !one.is_archived && one.id !== archivedId);
    // Archiving a semester other than the active one leaves the choice alone. If A is active and
    // the list is A, B (archived), C, then archiving A moves on to C; with no candidate left, A's
    // own id stays chosen.
    if (archivedId === semesterId) onChooseSemester(next?.id ?? archivedId);
    showToast({ message: t('academic.semesterArchived') });
  };

  // Switching on the name narrows the union, so each case can read just the row that its sheet
  // carries. An undefined sheet falls through to the default and renders nothing.
  switch (sheet?.name) {
    case 'addSemester':
      return (
        <AddSemesterModal
          draft={newSemester}
          onChange={setNewSemester}
          semesterCount={studies.semesters.length}
          onAdded={onChooseSemester}
          onClose={close}
        />
      );
    case 'archivedSemesters':
      return <ArchivedSemestersModal semesters={studies.semesters} onClose={close} />;
    case 'archiveSemester':
      return (
        <ArchiveSemesterDialog
          semester={sheet.semester}
          title={t('academicSettings.archiveTitle')}
          message={t('academicSettings.archiveMessage')}
          onArchived={() => leaveArchived(sheet.semester.id)}
          onClose={close}
        />
      );
    case 'subjectEditor':
      return (
        <SubjectEditorModal
          subject={sheet.subject}
          semesters={studies.semesters}
          activeSemesterId={semesterId}
          onClose={close}
        />
      );
    case 'projectEditor':
      return (
        <AcademicProjectEditorModal
          project={sheet.project}
          subjects={subjects}
          studies={studies}
          onClose={close}
        />
      );
    case 'gradeEditor':
      return <GradeEditorModal subjectId={sheet.subject.id} subjects={offered} onClose={close} />;
    // Unlike the grade editor, this one can open without a subject, in which case subjectId is
    // undefined.
    case 'resourceEditor':
      return (
        <ResourceEditorModal subjectId={sheet.subject?.id} subjects={offered} onClose={close} />
      );
    // Looks the subject up among all semesters, not just the active one, so an edit shows at once
    // when the list changes. The edit and delete sheets then receive this current row, and the key
    // gives another subject a fresh modal instead of the previous one's state.
    case 'subject': {
      const subject = latest(sheet.subject, studies.subjects);
      return (
        <SubjectDetailsModal
          key={subject.id}
          subject={subject}
          studies={studies}
          onEdit={() => open({ name: 'subjectEditor', subject })}
          onDelete={() => open({ name: 'deleteSubject', subject })}
          onNavigateToProjects={() => onTab('projects')}
          onClose={close}
        />
      );
    }
    // The project's subject is also searched for across all semesters, and is undefined when no
    // subject has that id.
    case 'project': {
      const project = latest(sheet.project, studies.projects);
      return (
        <ProjectDetailsModal
          key={project.id}
          project={project}
          subject={studies.subjects.find(({ id }) => id === project.subject_id)}
          resources={studies.resources}
          onEdit={() => open({ name: 'projectEditor', project })}
          onDelete={() => open({ name: 'deleteProject', project })}
          onClose={close}
        />
      );
    }
    // Spreading the sheet keeps its subject and changes just the name, so the editor or delete
    // dialog opens for the same subject.
    case 'grades':
      return (
        <SubjectGradesModal
          key={sheet.subject.id}
          subject={sheet.subject}
          grades={studies.grades}
          onEdit={() => open({ ...sheet, name: 'gradeEditor' })}
          onDelete={() => open({ ...sheet, name: 'deleteGrades' })}
          onClose={close}
        />
      );
    case 'folder':
      return (
        <SubjectResourceFolderModal
          key={sheet.subject.id}
          subject={sheet.subject}
          resources={studies.resources}
          onEdit={() => open({ ...sheet, name: 'resourceEditor' })}
          onDelete={() => open({ ...sheet, name: 'deleteResources' })}
          onClose={close}
        />
      );
    case 'deleteProject':
      return <Deletion name={sheet.name} id={sheet.project.id} onClose={close} />;
    case 'deleteSubject':
    case 'deleteGrades':
    case 'deleteResources':
      return <Deletion name={sheet.name} id={sheet.subject.id} onClose={close} />;
    default:
      return null;
  }
}

interface DeletionProps {
  /**
   * Picks the sheet names that start with "delete" out of the union. A new one added there becomes
   * a type error below until it has an entry in deletions.
   */
  name: Extract<OpenSheet['name'], `delete${string}`>;
  /** Of the project, or else of the subject. */
  id: string;
  onClose: CloseSheet;
}

function Deletion({ name, id, onClose }: DeletionProps) {
  const { t } = useTranslation();
  // All four hooks run on every render, whichever deletion was asked for, because React needs the
  // same hooks in the same order each time. The choice by name comes afterwards.
  const deletions = {
    deleteSubject: [useDeleteSubject(), 'academic.subjectDeleted'],
    deleteProject: [useDeleteProject(), 'academic.projectDeleted'],
    deleteGrades: [useDeleteSubjectGrades(), 'academic.gradesDeleted'],
    deleteResources: [useDeleteSubjectResources(), 'academic.resourcesDeleted'],
  } as const;
  // For deleteGrades this picks the grades mutation and its toast text, and the dialog reads
  // academic.deleteGradesTitle and academic.deleteGradesMessage. The toast is chained to the
  // mutation, so a failed deletion skips it and the rejection reaches DeleteDialog through the
  // returned promise.
  const [remove, done] = deletions[name];
  return (
    <DeleteDialog
      title={t(`academic.${name}Title`)}
      message={t(`academic.${name}Message`)}
      onDelete={() => remove.mutateAsync(id).then(() => showToast({ message: t(done) }))}
      onClose={onClose}
    />
  );
}
