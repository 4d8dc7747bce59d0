/*
 * Creates a subject, or edits the one it is given, in a sheet with a form. draftOf turns a row
 * into form values, useDraft holds them while the fields change them, and toRow turns them back
 * into columns on saving. An edit sends one update. A new subject takes two requests in a fixed
 * order, first the subject and then its cuts, which refer to it by the id made with the draft.
 */
import { randomUuid } from '@/core/ids';
import { showFailure } from '@/core/notices/failure';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { ColorPicker } from '@/ui/ColorPicker';
import { OptionPicker } from '@/ui/OptionPicker';
import { SaveButton } from '@/ui/SaveButton';
import { Select } from '@/ui/Select';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { useAddGrades } from '../data/grades';
import type { Semester } from '../data/semesters';
import { type Subject, useAddSubject, useUpdateSubject } from '../data/subjects';
import { defaultCuts, GradeLines } from '../grades/GradeLines';
import { SUBJECT_COLORS } from '../rules/colors';
import { creditsOf, isBadWeight, typedWeight } from '../rules/grades';
import { readNumber } from '../rules/numbers';
import { REMINDER_OPTIONS, sortScheduleByDay } from '../rules/schedule';
import { Section } from '../shared/Section';
import { ScheduleEditor } from './ScheduleEditor';

/**
 * A new subject gets its id here and not on saving, so that another try after a failure sends the
 * same id, and the cuts can name it. Columns that may be null become empty texts, as the inputs
 * need a text. An existing subject gets no cut lines, because this form does not edit them.
 */
const draftOf = (subject: Subject | undefined, semesterId: string | undefined) => ({
  id: subject?.id ?? randomUuid(),
  name: subject?.name ?? '',
  credits: String(subject?.credits ?? ''),
  semester: subject?.semester_id ?? semesterId ?? '',
  professorName: subject?.professor_name ?? '',
  professorEmail: subject?.professor_email ?? '',
  color: subject?.color || 'bg-primary',
  schedule: sortScheduleByDay(subject?.schedule ?? []),
  /** 0 for no reminder. */
  notificationMinutes: subject?.notification_minutes ?? 0,
  initialGrades: subject ? [] : defaultCuts(),
});

/**
 * Follows from draftOf, so a field is added there and then handled in toRow.
 */
type SubjectFormValues = ReturnType<typeof draftOf>;

/**
 * Undoes what draftOf did for the form: no semester and a reminder of 0 go back to null. The id
 * and the cuts are not columns to change here, and save handles them apart.
 */
const toRow = (draft: SubjectFormValues) => ({
  name: draft.name,
  credits: creditsOf(draft.credits),
  semester_id: draft.semester || null,
  color: draft.color,
  professor_name: draft.professorName,
  // The calendar reads this column, and the subject's card falls back to it.
  professor: draft.professorName,
  professor_email: draft.professorEmail,
  schedule: draft.schedule,
  notification_minutes: draft.notificationMinutes || null,
});

/**
 * Makes the grade rows of a new subject. If all the lines were removed the default cuts are used,
 * so it does not start without any. A blank title gets a fixed one, an unreadable weight becomes
 * 0, and the null average marks a cut as not graded yet.
 */
const toCuts = ({ id, color, initialGrades }: SubjectFormValues) =>
  (initialGrades.length > 0 ? initialGrades : defaultCuts()).map((cut) => ({
    subject_id: id,
    title: cut.title || 'Corte',
    weight: readNumber(cut.weight) || 0,
    average: null,
    color,
  }));

interface SubjectEditorProps extends SheetProps<Subject, 'subject'> {
  /**
   * Archived ones are not offered, except the one that the draft holds; without it the field could
   * not show the semester of an older subject.
   */
  semesters: Semester[];
  /**
   * Chosen beforehand for a new subject, and also for an existing one that has no semester.
   */
  activeSemesterId: string | undefined;
}

export function SubjectEditorModal(props: SubjectEditorProps) {
  const { subject, semesters, activeSemesterId, onClose } = props;
  const { t } = useTranslation();
  const add = useAddSubject();
  const addCuts = useAddGrades();
  const update = useUpdateSubject();
  const [draft, set, changes] = useDraft(() => draftOf(subject, activeSemesterId));

  // Adds up the typed lines. An existing subject has none, so neither fault below can hold back an
  // edit.
  const total = typedWeight(draft.initialGrades);
  const hasBadWeight = draft.initialGrades.some((cut) => isBadWeight(cut.weight));
  const weightFault = hasBadWeight ? t('academicPage.grades.badWeight') : undefined;
  // A total over 100 is reported before a weight that cannot be read. Five cuts of 20 with one
  // raised to 30 give 110 and block saving; a total below 100 is accepted.
  const fault = total > 100 ? t('academicPage.subject.cutsExceed', { total }) : weightFault;

  // Closes the sheet as its last step. If the request for the subject itself fails, the error
  // leaves this function before that, and the sheet stays open with what was typed.
  const save = async () => {
    if (subject) {
      await update.mutateAsync({
        // A subject without a semester joins the one that the form shows.
        ...(!subject.semester_id && { semester_id: draft.semester || null }),
        ...changes(toRow),
        id: subject.id,
        seen: subject,
      });
      showToast({ message: t('academic.subjectUpdated') });
    } else {
      // Must be finished before the cuts are sent, as they carry this id in subject_id.
      await add.mutateAsync({ ...toRow(draft), id: draft.id });
      // A failure here is caught and shown, and the sheet still closes: the subject is stored by
      // now, and merely its cuts are missing.
      await addCuts.mutateAsync(toCuts(draft)).then(
        () => showToast({ message: t('academic.subjectCreated') }),
        (error) => showFailure(t('academicPage.subject.cutsFailed'), error),
      );
    }
    onClose();
  };

  return (
    <Sheet title={t(`academic.${subject ? 'edit' : 'new'}SubjectTitle`)} onClose={onClose}>
      <TextInput
        autoFocus={!subject}
        autoCapitalize="sentences"
        label={t('academic.subjectNameLabel')}
        placeholder={t('academic.subjectNamePlaceholder')}
        value={draft.name}
        onChange={set('name')}
      />
      <div className="flex flex-wrap gap-3 *:min-w-0 *:grow *:basis-26 *:last:grow-99">
        <TextInput
          type="number"
          inputMode="numeric"
          label={t('academic.creditsLabel')}
          placeholder={t('academic.creditsPlaceholder')}
          value={draft.credits}
          onChange={set('credits')}
        />
        <Select
          label={t('academic.semesterLabel')}
          placeholder={t('academic.selectSemester')}
          value={draft.semester}
          onChange={set('semester')}
          options={semesters
            .filter((semester) => !semester.is_archived || semester.id === draft.semester)
            .map(({ id, name }) => ({ value: id, label: name }))}
        />
      </div>
      <Section framed icon="schedule" title={t('academic.classSchedule')}>
        <ScheduleEditor slots={draft.schedule} onChange={set('schedule')} />
      </Section>
      <Section framed icon="person" title={t('academic.professorDetails')}>
        <TextInput
          label={t('academic.nameLabel')}
          placeholder={t('academic.namePlaceholder')}
          value={draft.professorName}
          onChange={set('professorName')}
        />
        <TextInput
          type="email"
          label={t('academic.emailLabel')}
          placeholder={t('academic.emailPlaceholder')}
          value={draft.professorEmail}
          onChange={set('professorEmail')}
        />
      </Section>
      <Section
        framed
        icon="palette"
        title={t('academic.visualIdentity')}
        description={t('academic.colorDesc')}
      >
        <ColorPicker colors={SUBJECT_COLORS} value={draft.color} onChange={set('color')} />
      </Section>
      <Section
        framed
        icon="notifications"
        title={t('academic.reminderTitle')}
        description={`${t('academic.reminderDesc')} ${t('academicPage.reminder.endsWithPage')}`}
      >
        <OptionPicker<number>
          ariaLabel={t('academic.reminderTitle')}
          value={draft.notificationMinutes}
          onChange={set('notificationMinutes')}
          options={REMINDER_OPTIONS.map((minutes) => ({
            value: minutes ?? 0,
            label: t(`academic.reminder.${minutes}`),
          }))}
        />
      </Section>
      {!subject && (
        <Section
          framed
          icon="percent"
          title={t('academic.gradeDivision')}
          description={t('academic.initialGradesDesc')}
        >
          <GradeLines
            withoutGrade
            lines={draft.initialGrades}
            onChange={set('initialGrades')}
            namePlaceholder={t('academic.gradeNameShortPlaceholder')}
            addText={t('academicPage.subject.addCut')}
          />
        </Section>
      )}
      <SaveButton disabled={!draft.name.trim() || Boolean(fault)} error={fault} onPress={save}>
        {t('academic.saveSubject')}
      </SaveButton>
    </Sheet>
  );
}
