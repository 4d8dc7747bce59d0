/*
 * Shows the sheet in which a project or an exam is created or edited. The values live in the draft
 * of `useProjectForm`: the fields read from `draft` and write back through `set`, and the panels
 * for a linked exam and an attachment receive the whole form and write to the same draft. Whether
 * a `project` was passed decides between editing and creating, and those two panels appear just
 * when creating. Saving waits for `form.save()` and then closes the sheet, so a rejected save
 * leaves it open with the draft intact.
 */
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { SaveButton } from '@/ui/SaveButton';
import { Select } from '@/ui/Select';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { StoredOnly } from '@/ui/StoredOnly';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import type { Project } from '../data/projects';
import type { Studies } from '../data/studies';
import type { Subject } from '../data/subjects';
import { SubjectChipPicker } from '../shared/SubjectChipPicker';
import { MembersField } from './MembersField';
import { AttachmentPanel, ExamPanel } from './ProjectExtras';
import { useProjectForm } from './useProjectForm';

/**
 * Pairs of minutes and text key. 0 is the choice without a reminder, and 1440 is 24 × 60, one day.
 * `as const` keeps the keys as literal types, so that `t` can check them.
 */
const REMINDERS = [
  [0, 'academic.notifyNone'],
  [15, 'academic.notify15m'],
  [30, 'academic.notify30m'],
  [60, 'academic.notify1h'],
  [1440, 'academic.notify1d'],
] as const;

interface ProjectEditorProps extends SheetProps<Project, 'project'> {
  /** Of the active semester. */
  subjects: Subject[];
  /**
   * Feeds the two panels of a new project: `projects` goes to the exam panel, `resources` to the
   * attachment panel.
   */
  studies: Studies;
}

export function AcademicProjectEditorModal({
  project,
  subjects,
  studies,
  onClose,
}: ProjectEditorProps) {
  const { t } = useTranslation();
  const form = useProjectForm(project);
  // `set` is used in two forms: with a field name it gives a change handler for that field, with
  // an object it writes several fields in one go. Choosing a subject uses the second form to empty
  // `selectedResourceId` as well, because the attachment panel lists resources of the chosen
  // subject and a pick from the former one would stay in the draft unseen.
  const { draft, set } = form;
  // Becomes the end or middle of text keys, so the words must match the keys: an exam gives
  // `editExam`, `newExamTitle` and `saveExam`. It follows the draft and not the stored project, so
  // title and save button change as soon as the type is switched.
  const kind = draft.type === 'exam' ? 'Exam' : 'Project';

  return (
    <Sheet
      title={project ? t(`academicPage.project.edit${kind}`) : t(`academic.new${kind}Title`)}
      onClose={onClose}
    >
      <OptionPicker
        variant="segments"
        ariaLabel={t('academicPage.project.type')}
        value={draft.type}
        onChange={set('type')}
        options={[
          { value: 'project', label: t('academic.projectTypeWork') },
          { value: 'exam', label: t('academic.projectTypeExam') },
        ]}
      />
      <TextInput
        label={t('academic.projectTitleLabel')}
        placeholder={t('academic.projectTitlePlaceholder')}
        value={draft.title}
        onChange={set('title')}
      />
      <SubjectChipPicker
        subjects={subjects}
        value={draft.subject}
        onChange={(subject) => set({ subject, selectedResourceId: '' })}
        emptyHint={t('academic.selectSubject')}
      />
      <TextInput
        type="date"
        label={t('academic.dueDateLabel')}
        value={draft.dueDate}
        onChange={set('dueDate')}
      />
      <div className="grid grid-cols-1 items-end gap-3 min-[22rem]:grid-cols-2">
        <TextInput
          type="time"
          label={t('academic.dueTimeLabel')}
          value={draft.dueTime}
          onChange={set('dueTime')}
        />
        <TextInput
          type="time"
          label={t('academic.endTimeLabel')}
          value={draft.endTime}
          onChange={set('endTime')}
        />
      </div>
      <Select<number>
        label={t('academic.notificationLabel')}
        hint={<StoredOnly />}
        value={draft.notificationMinutes}
        onChange={set('notificationMinutes')}
        options={REMINDERS.map(([value, text]) => ({ value, label: t(text) }))}
      />
      <MembersField
        members={draft.members}
        onChange={set('members')}
        typed={draft.typedMembers}
        onType={set('typedMembers')}
      />
      {!project && kind === 'Project' && <ExamPanel form={form} projects={studies.projects} />}
      {!project && <AttachmentPanel form={form} resources={studies.resources} />}
      <TextArea
        label={t('academic.detailsLabel')}
        placeholder={t('academic.detailsPlaceholder')}
        value={draft.details}
        onChange={set('details')}
      />
      <SaveButton disabled={!form.isComplete} onPress={() => form.save().then(onClose)}>
        {t(`academic.save${kind}`)}
      </SaveButton>
    </Sheet>
  );
}
