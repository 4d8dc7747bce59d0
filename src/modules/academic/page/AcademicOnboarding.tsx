/*
 * Introduces the academic page in three slides and then collects a first semester and its first
 * subject in one form. A single draft holds both, along with the ids under which they will be
 * created. Finishing saves the semester, then the subject that refers to it, reports the
 * semester's id to the parent and records the onboarding as done. Skipping only records it as done
 * and creates neither.
 */
import { addDays, toDayKey } from '@/core/dates';
import { randomUuid } from '@/core/ids';
import { showFailure } from '@/core/notices/failure';
import { savePreferences } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { ColorPicker } from '@/ui/ColorPicker';
import { FirstRun } from '@/ui/FirstRun';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { useAddSemester, useUpdateSemester } from '../data/semesters';
import { useAddFirstSubject } from '../data/subjects';
import { semesterColor } from '../rules/colors';
import { creditsOf } from '../rules/grades';
import type { ScheduleSlot } from '../rules/schedule';
import { NEW_SEMESTER } from '../rules/semesters';
import { Section } from '../shared/Section';
import { SemesterFields } from '../shared/SemesterFields';
import { ScheduleEditor } from '../subjects/ScheduleEditor';

/**
 * Keyed by slide number, which also forms the text keys slide1Title and slide1Desc. A further
 * slide needs an icon here, its number in the slides array and both texts.
 */
const SLIDE_ICONS = { 1: 'school', 2: 'menu_book', 3: 'task' };

/**
 * Each word becomes a pair of classes, so blue gives "bg-blue-600 text-white". The primary color
 * stands apart because its text color differs.
 */
const COLORS = [
  'bg-primary text-on-primary',
  ...'blue indigo purple violet emerald green teal cyan sky rose pink red orange amber'
    .split(' ')
    .map((name) => `bg-${name}-600 text-white`),
];

/**
 * Both ids are made with the draft and not while saving, so a second try after a failure refers to
 * the same semester and subject. The end date lies total_weeks times seven days after today; 16
 * weeks would give 112 days.
 */
const newDraft = () => ({
  semesterId: randomUuid(),
  subjectId: randomUuid(),
  semester: {
    name: '',
    start_date: toDayKey(new Date()),
    end_date: toDayKey(addDays(new Date(), NEW_SEMESTER.total_weeks * 7)),
  },
  name: '',
  credits: '',
  professor: '',
  email: '',
  color: 'bg-primary',
  schedule: [] as ScheduleSlot[],
});

/** Introduces the page and creates the first semester with its first subject. */
export function AcademicOnboarding({ onComplete }: { onComplete: (semesterId: string) => void }) {
  const { t } = useTranslation();
  const addSemester = useAddSemester();
  const updateSemester = useUpdateSemester();
  const addSubject = useAddFirstSubject();
  const [draft, set] = useDraft(newDraft);
  const { semester, schedule } = draft;
  // What must be filled in besides at least one schedule slot. The texts are trimmed for the test,
  // so a name of spaces counts as empty. Credits, professor and email may stay blank.
  const required = [semester.name, semester.start_date, semester.end_date, draft.name];

  // Shared by skipping and finishing, so either way the same preference is set.
  const end = () => savePreferences({ academic_onboarding: true });
  // The steps run strictly in turn, and a rejection ends the function. The onboarding is thus not
  // marked as done when the semester or the subject could not be saved.
  const finish = async () => {
    // Built again on each try, so changes made to the semester after a failed one reach the
    // update. The color is sent only on creation: index 0, as this is the first semester.
    const row = { ...semester, id: draft.semesterId };
    // It is there already when an earlier try failed at the subject.
    if (addSemester.isSuccess) await updateSemester.mutateAsync(row);
    else await addSemester.mutateAsync({ ...row, color: semesterColor(0) });
    // Must come after the semester, whose id it carries. The professor's name goes into two
    // fields, and the typed credits are converted by creditsOf.
    await addSubject.mutateAsync({
      id: draft.subjectId,
      semester_id: draft.semesterId,
      name: draft.name,
      credits: creditsOf(draft.credits),
      color: draft.color,
      professor: draft.professor,
      professor_name: draft.professor,
      professor_email: draft.email,
      notification_minutes: null,
      schedule,
    });
    // The parent learns the id once both rows are saved, without waiting for the preference.
    onComplete(draft.semesterId);
    await end();
  };

  // Finishing is blocked until the required texts and a schedule slot are there, whereas skipping
  // has no such condition. A failed finish is shown with the onboarding's own message.
  return (
    <FirstRun
      slides={([1, 2, 3] as const).map((number) => ({
        icon: SLIDE_ICONS[number],
        title: t(`academic.onboarding.slide${number}Title`),
        description: t(`academic.onboarding.slide${number}Desc`),
      }))}
      setupLabel={t('academicPage.onboarding.setup')}
      onSkip={end}
      onFinish={finish}
      onError={(error) => showFailure(t('academic.onboarding.saveError'), error)}
      cannotFinish={schedule.length === 0 || required.some((text) => !text.trim())}
      finishLabel={t('academic.onboarding.finishBtn')}
    >
      <div>
        <h2 className="text-2xl font-bold">{t('academic.onboarding.setupTitle')}</h2>
        <p className="mt-2 text-on-surface-variant">{t('academic.onboarding.setupDesc')}</p>
      </div>
      <Section framed icon="calendar_month" title={t('academic.onboarding.semesterDetails')}>
        <SemesterFields value={semester} onChange={set('semester')} />
      </Section>
      <Section framed icon="menu_book" title={t('academic.onboarding.subjectDetails')}>
        <div className="flex flex-wrap items-end gap-3 *:min-w-0 *:grow *:basis-22 *:first:grow-99">
          <TextInput
            label={t('academic.onboarding.subjectName')}
            placeholder={t('academic.onboarding.subjectPlaceholder')}
            value={draft.name}
            onChange={set('name')}
          />
          <TextInput
            type="number"
            inputMode="numeric"
            label={t('academic.onboarding.credits')}
            placeholder="3"
            value={draft.credits}
            onChange={set('credits')}
          />
        </div>
        <TextInput
          label={t('academic.onboarding.professorName')}
          placeholder={t('academicPage.onboarding.professorPlaceholder')}
          value={draft.professor}
          onChange={set('professor')}
        />
        <TextInput
          type="email"
          label={t('academic.onboarding.professorEmail')}
          placeholder={t('academic.emailPlaceholder')}
          value={draft.email}
          onChange={set('email')}
        />
      </Section>
      <Section framed icon="schedule" title={t('academic.onboarding.configureSchedule')}>
        <ScheduleEditor withoutPlace slots={schedule} onChange={set('schedule')} />
      </Section>
      <Section
        framed
        icon="palette"
        title={t('academic.onboarding.visualIdentity')}
        description={t('academic.onboarding.visualIdentityDesc')}
      >
        <ColorPicker colors={COLORS} value={draft.color} onChange={set('color')} />
      </Section>
    </FirstRun>
  );
}
