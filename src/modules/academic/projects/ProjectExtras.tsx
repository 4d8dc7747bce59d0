/*
 * Holds the two optional panels of the project editor: one for an exam that goes with the project,
 * one for an attachment. Neither saves anything; both read and write the draft of the form they
 * are given, and the editor's save uses that same form. A toggle in each header opens the fields
 * below it, and the subject chosen in the draft narrows the exams and resources on offer.
 */
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { TextInput } from '@/ui/TextInput';
import { Toggle } from '@/ui/Toggle';
import type { Project } from '../data/projects';
import type { Resource } from '../data/resources';
import { FileZone, ResourceChecklist, sourceOptions } from '../resources/fields';
import { formatLocalDate } from '../rules/dates';
import { ACCEPTED_FILES } from '../rules/resources';
import { Note, Section } from '../shared/Section';
import type { ProjectForm } from './useProjectForm';

/**
 * The exams listed are for information and cannot be picked. What the panel writes is `hasExam`
 * and `examDate`.
 */
export function ExamPanel({ form, projects }: { form: ProjectForm; projects: Project[] }) {
  const { t } = useTranslation();
  const { draft, set } = form;
  // Compared with the subject in the draft, so the list changes as soon as another subject is
  // chosen in the editor.
  const exams = projects.filter((row) => row.type === 'exam' && row.subject_id === draft.subject);
  // Used twice, as the heading and as the accessible name of the toggle, which has no text of its
  // own.
  const title = t('academic.associateExamTitle');

  return (
    <Section
      framed
      title={title}
      description={t('academic.associateExamDesc')}
      action={<Toggle ariaLabel={title} checked={draft.hasExam} onChange={set('hasExam')} />}
    >
      {draft.hasExam && (
        <>
          <Note>
            {exams.length > 0
              ? `${t('academic.existingExamsFound')} ${t('academic.existingExamsDesc')}`
              : t('academic.noExamsFound')}
          </Note>
          {exams.map((exam) => (
            <p key={exam.id} className="flex justify-between gap-3 px-3 text-sm">
              <span className="truncate font-medium">{exam.title}</span>
              <span className="text-on-surface-variant">{formatLocalDate(exam.due_date)}</span>
            </p>
          ))}
          <TextInput
            type="date"
            label={t('academic.examDateLabel')}
            value={draft.examDate}
            onChange={set('examDate')}
          />
        </>
      )}
    </Section>
  );
}

/**
 * `attachmentType` alone decides which fields appear. Link and file share the field for a name,
 * while an existing resource is picked from the checklist and needs none.
 */
export function AttachmentPanel({ form, resources }: { form: ProjectForm; resources: Resource[] }) {
  const { t } = useTranslation();
  const { draft, set } = form;
  // The value 'none' doubles as the off state of the toggle, so there is no separate flag that
  // could disagree with the type.
  const type = draft.attachmentType;
  // Changing the type empties the link and the file, so that nothing from a field now hidden stays
  // in the draft. The name is kept: going from link to file drops the address but not the title.
  // The toggle comes through here too, with 'link' as the type to start from and 'none' for off.
  const choose = (attachmentType: typeof type) =>
    set({ attachmentType, attachmentUrl: '', attachmentFile: undefined });

  // Existing resources are filtered by the draft's subject, so without one a note asks for it in
  // place of the checklist. The draft holds a single `selectedResourceId`; ticking another
  // resource moves the tick.
  return (
    <Section
      framed
      title={t('academic.attachToWorkTitle')}
      description={t('academic.attachToWorkDesc')}
      action={
        <Toggle
          ariaLabel={t('academic.attachToggle')}
          checked={type !== 'none'}
          onChange={(isOn) => choose(isOn ? 'link' : 'none')}
        />
      }
    >
      {type !== 'none' && (
        <OptionPicker<typeof type>
          variant="segments"
          ariaLabel={t('academic.resourceType')}
          value={type}
          onChange={choose}
          options={[
            ...sourceOptions(t),
            { value: 'existing', icon: 'folder_shared', label: t('academic.resourceTypeExisting') },
          ]}
        />
      )}
      {type === 'link' && (
        <TextInput
          type="url"
          aria-label={t('academic.linkUrl')}
          placeholder="https://..."
          value={draft.attachmentUrl}
          onChange={set('attachmentUrl')}
        />
      )}
      {type === 'file' && (
        <FileZone
          accept={ACCEPTED_FILES}
          file={draft.attachmentFile}
          onChoose={(attachmentFile) => set({ attachmentFile })}
        />
      )}
      {(type === 'link' || type === 'file') && (
        <TextInput
          aria-label={t('academic.resourceName')}
          placeholder={t('academic.attachmentTitlePlaceholder')}
          value={draft.attachmentTitle}
          onChange={set('attachmentTitle')}
        />
      )}
      {type === 'existing' && !draft.subject && <Note>{t('academic.selectSubjectFirst')}</Note>}
      {type === 'existing' && draft.subject && (
        <>
          <h4 className="text-sm font-medium text-on-surface-variant">
            {t('academic.selectExistingAttachment')}
          </h4>
          <ResourceChecklist
            resources={resources.filter((resource) => resource.subject_id === draft.subject)}
            isChecked={({ id }) => id === draft.selectedResourceId}
            onChange={({ id }) => set({ selectedResourceId: id })}
          />
        </>
      )}
    </Section>
  );
}
