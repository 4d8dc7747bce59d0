import { queryClient } from '@/core/data';
import { readLocal } from '@/core/device/localValues';

/** Under this key a phone remembers the reminders that it has scheduled. */
export const SCHEDULED_KEY = 'class_reminders';

export const hasSubjectWithReminder = () =>
  (
    queryClient.getQueryData<{ notification_minutes: number | null }[]>(['academic_subjects']) ?? []
  ).some((subject) => subject.notification_minutes);

/** Resolves once the user has class reminders, because only then is their code worth loading. */
export const remindersNeeded = () =>
  new Promise<void>((resolve) => {
    const look = () => {
      if (!hasSubjectWithReminder() && readLocal(SCHEDULED_KEY) === null) return;
      stop();
      resolve();
    };
    const stop = queryClient.getQueryCache().subscribe(look);
    look();
  });
