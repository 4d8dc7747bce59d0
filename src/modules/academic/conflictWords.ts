/*
 * Gives the words in which a conflict over an academic row can be shown, by table and column. Most
 * entries are just the text key of the column's label. A pair adds how to word the value: a map
 * from stored values to text keys, or a function that builds the text. The functions rely on the
 * module's own rules for schedules and grades, so a value reads in a conflict as those rules
 * define it.
 */
import type { ConflictWords } from '@/core/offline/names';
import { convertGrade } from './rules/grades';
import { placeOf, type ScheduleSlot, weekdayOfSlot } from './rules/schedule';

/**
 * A status or type that is added needs its entry in the map here too. An average is converted from
 * `entered_scale` to `scale`; without the first it counts as entered in the present scale, and
 * without a `scale` the text is empty.
 */
export default {
  academic_projects: {
    type: [
      'academicPage.project.type',
      { project: 'academic.projectTypeWork', exam: 'academic.projectTypeExam' },
    ],
    title: 'academic.projectTitleLabel',
    subject_id: 'academic.subjectLabel',
    due_date: 'academic.dueDateLabel',
    due_time: 'academic.dueTimeLabel',
    end_time: 'academic.endTimeLabel',
    notification_minutes: 'academic.notificationLabel',
    members: 'academic.membersLabel',
    details: 'academic.detailsLabel',
    progress: 'academic.progress',
    status: [
      'projects.status',
      {
        pending: 'academicPage.project.status.pending',
        in_progress: 'academicPage.project.status.inProgress',
        completed: 'academicPage.project.status.completed',
      },
    ],
  },
  academic_subjects: {
    name: 'academic.subjectNameLabel',
    credits: 'academic.creditsLabel',
    semester_id: 'academic.semesterLabel',
    schedule: [
      'academic.classSchedule',
      (t, slot: ScheduleSlot) => {
        // The weekday completes the text key, so each value `weekdayOfSlot` can give needs a text
        // under `academic.days`.
        const day = t(`academic.days.${weekdayOfSlot(slot)}`);
        // The trim removes the space left at the end when a slot has an empty place.
        return `${day} ${slot.startTime} - ${slot.endTime} ${placeOf(slot)}`.trim();
      },
    ],
    professor_name: 'academic.onboarding.professorName',
    professor_email: 'academic.onboarding.professorEmail',
    notification_minutes: 'academic.reminderTitle',
  },
  academic_grades: {
    title: 'academic.gradeName',
    weight: 'academic.gradeWeight',
    average: [
      'academic.gradeValue',
      // It may have been typed before the grades were converted.
      (_t, grade: string, { entered_scale, scale }) =>
        typeof scale === 'string'
          ? String(convertGrade(Number(grade), String(entered_scale ?? scale), scale))
          : '',
    ],
  },
  academic_resources: {
    title: 'academic.resourceName',
    url: 'academic.linkUrl',
    category: 'academic.categoryLabel',
    notes: 'academic.quickNotes',
  },
  academic_semesters: {
    name: 'academic.nameLabel',
    start_date: 'academic.startLabel',
    end_date: 'academic.endLabel',
  },
} satisfies ConflictWords;
