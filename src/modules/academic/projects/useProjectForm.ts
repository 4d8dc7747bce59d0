/*
 * Holds the state of the project form and saves it, for a new project as well as for an existing
 * one. The fields live in one draft, which `toRow` turns into database columns. An update sends
 * the project's own changes and nothing more. A creation saves the project first and then adds its
 * extras in turn: an exam, an attachment and the invitations, which refer to the saved project or
 * come after it.
 */
import { randomUuid } from '@/core/ids';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { useSendCollaborationInvite } from '@/ui/chrome/invitations';
import { useDraft } from '@/ui/useDraft';
import { showUploadFailure } from '../data/notices';
import { type Project, useAddProject, useUpdateProject } from '../data/projects';
import { useAddResource, useLinkResource } from '../data/resources';
import { type SourceKind, sourceOf } from '../resources/fields';
import { randomSubjectColor } from '../rules/colors';
import { isHandle, splitMembers, withMembers } from '../rules/projects';

/**
 * Builds the starting values. Dates and times are cut to what the inputs take:
 * "2030-05-06T00:00:00" becomes "2030-05-06" and "14:30:00" becomes "14:30". A new project gets
 * its id here and not in `save`, because the attachment and the invitations need the same id as
 * the project row.
 */
const draftOf = (project: Project | undefined) => ({
  id: project?.id ?? randomUuid(),
  type: project?.type || 'project',
  title: project?.title ?? '',
  subject: project?.subject_id ?? '',
  dueDate: project?.due_date?.slice(0, 10) ?? '',
  dueTime: project?.due_time?.slice(0, 5) ?? '',
  endTime: project?.end_time?.slice(0, 5) ?? '',
  /** 0 for no reminder. */
  notificationMinutes: project?.notification_minutes ?? 0,
  members: project?.members ?? '',
  /** Stands in the field for members, and counts as well. */
  typedMembers: '',
  details: project?.details ?? '',
  hasExam: false,
  examDate: '',
  attachmentType: 'none' as SourceKind | 'existing' | 'none',
  attachmentUrl: '',
  attachmentFile: undefined as File | undefined,
  attachmentTitle: '',
  selectedResourceId: '',
});

type ProjectFormValues = ReturnType<typeof draftOf>;
export type ProjectForm = ReturnType<typeof useProjectForm>;

/**
 * Turns the form's empty values back into null for the optional columns, so a reminder of 0
 * minutes is stored as null. The exam and attachment fields are absent because they become rows of
 * their own.
 */
const toRow = (draft: ProjectFormValues) => ({
  type: draft.type,
  title: draft.title,
  subject_id: draft.subject || null,
  due_date: draft.dueDate,
  due_time: draft.dueTime || null,
  end_time: draft.endTime || null,
  notification_minutes: draft.notificationMinutes || null,
  members: withMembers(draft.members, draft.typedMembers),
  details: draft.details,
});

export function useProjectForm(project: Project | undefined) {
  const { t } = useTranslation();
  const add = useAddProject();
  const update = useUpdateProject();
  const addResource = useAddResource();
  const linkResource = useLinkResource();
  const invite = useSendCollaborationInvite();
  const [draft, set, changes] = useDraft(() => draftOf(project));
  const { id, title, attachmentType } = draft;
  // The type can be changed after the exam box was ticked, so the tick counts just while the type
  // is still 'project'.
  const wantsExam = draft.hasExam && draft.type === 'project';

  // Saves the exam as a second row that starts as a copy of the project. The fields after the
  // spread must stay after it, since they replace the project's id, type, title, details, due date
  // and members.
  async function addExam() {
    if (!wantsExam) return;
    await add.mutateAsync({
      ...toRow(draft),
      id: randomUuid(),
      type: 'exam',
      title: t('academicPage.project.examTitle', { title }),
      details: t('academicPage.project.examDetails', { title }),
      due_date: draft.examDate,
      color: 'bg-error',
      members: '',
    });
  }

  // Links a resource that already exists or creates one from the typed address or the chosen file.
  // Without a selection or a source it returns quietly, so an unfinished attachment does not count
  // as a failure.
  async function attach() {
    if (attachmentType === 'none') return;
    if (attachmentType === 'existing') {
      const chosen = draft.selectedResourceId;
      if (chosen) await linkResource.mutateAsync({ id: chosen, project_id: id });
      return;
    }
    const { attachmentUrl: url, attachmentFile: file } = draft;
    const source = sourceOf({ kind: attachmentType, url, file });
    if (!source) return;
    await addResource.mutateAsync({
      id: randomUuid(),
      title: draft.attachmentTitle.trim() || title,
      subject_id: draft.subject,
      project_id: id,
      notes: draft.details,
      source,
    });
  }

  /** The project is already saved, so what fails here is reported instead of thrown. */
  async function addExtras() {
    const failures: string[] = [];
    let reason: unknown;
    // Makes a catch handler that files an entry in the given list and lets the work go on. `??=`
    // keeps the first error, which becomes the reason shown for the combined notice.
    const noting = (list: string[], entry: string) => (error: unknown) => {
      console.error(entry, error);
      list.push(entry);
      reason ??= error;
    };
    await addExam().catch(noting(failures, t('academicPage.project.examFailed')));
    await attach().catch(noting(failures, t('academic.attachmentSaveError')));

    const uninvited: string[] = [];
    // Goes through `toRow` so that a name still standing in the members field is invited too.
    // Entries that are not handles stay in the members text without an invitation. The invitations
    // go out one at a time, and a failed one does not stop the next.
    for (const handle of splitMembers(toRow(draft).members).filter(isHandle)) {
      await invite
        .mutateAsync({ targetUsername: handle, type: 'academic_project', targetId: id, title })
        .catch(noting(uninvited, handle));
    }
    // Gathers the failed handles into one sentence, so three failed invitations add one message
    // and not three.
    if (uninvited.length > 0) {
      failures.push(t('academicPage.project.inviteFailed', { handles: uninvited.join(', ') }));
    }
    if (failures.length > 0) showUploadFailure(failures.join(' '), reason);
    else showToast({ message: t('academic.projectCreated') });
  }

  // A rejected update or add passes to the caller, and then neither the toast nor the extras run.
  // After a successful add nothing in `addExtras` rejects, so the caller sees the creation as done
  // even when an extra failed.
  async function save() {
    if (project) {
      // `seen` hands over the project as this form received it, next to the changes made to it.
      await update.mutateAsync({ ...changes(toRow), id, seen: project });
      showToast({ message: t('academic.projectUpdated') });
    } else {
      await add.mutateAsync({ ...toRow(draft), color: randomSubjectColor(), id });
      await addExtras();
    }
  }

  // The exam date is required just while an exam will really be created.
  const isComplete = Boolean(
    title && draft.subject && draft.dueDate && (!wantsExam || draft.examDate),
  );
  return { draft, set, isComplete, save };
}
