import type { ConflictWords } from '@/core/offline/names';
import { placeOf, type ScheduleSlot, weekdayOfSlot } from './rules/schedule';

export default {
  academic_projects: {
    type: { project: 'academic.projectTypeWork', exam: 'academic.projectTypeExam' },
    status: {
      pending: 'academicPage.project.status.pending',
      in_progress: 'academicPage.project.status.inProgress',
      completed: 'academicPage.project.status.completed',
    },
  },
  academic_subjects: {
    schedule: (t, slot: ScheduleSlot) => {
      const day = t(`academic.days.${weekdayOfSlot(slot)}`);
      return `${day} ${slot.startTime} - ${slot.endTime} ${placeOf(slot)}`.trim();
    },
  },
} satisfies ConflictWords;
