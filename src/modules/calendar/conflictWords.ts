import type { ConflictWords } from '@/core/offline/names';

export default {
  calendars: {
    type: { event: 'calendar.typeEvents', tracking: 'calendar.typeTracking' },
  },
  calendar_events: {
    recurrence_frequency: { weekly: 'addEventModal.weekly', monthly: 'addEventModal.monthly' },
  },
} satisfies ConflictWords;
