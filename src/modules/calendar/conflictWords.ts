/*
 * Maps columns of three calendar tables to the text keys that name them when versions conflict.
 */
import type { ConflictWords } from '@/core/offline/names';

/**
 * A plain string names a column. A pair also translates its stored values, so a tracking `value`
 * of 1 reads as `calendarPage.done` and 0 as `calendarPage.notDone`. `satisfies` checks the shape
 * but keeps the literal keys in the type.
 */
export default {
  calendars: {
    name: 'calendar.nameLabel',
    type: [
      'calendar.typeLabel',
      { event: 'calendar.typeEvents', tracking: 'calendar.typeTracking' },
    ],
  },
  calendar_events: {
    title: 'addEventModal.eventTitle',
    calendar_id: 'addEventModal.calendar',
    date: 'addEventModal.date',
    start_time: 'addEventModal.startTime',
    end_time: 'addEventModal.endTime',
    is_all_day: 'calendar.allDay',
    timezone: 'addEventModal.timezone',
    location: 'addEventModal.location',
    description: 'addEventModal.description',
    notification_minutes: 'addEventModal.reminder',
    recurrence_frequency: [
      'addEventModal.recurringFrequency',
      { weekly: 'addEventModal.weekly', monthly: 'addEventModal.monthly' },
    ],
    recurrence_until: 'addEventModal.recurringUntil',
  },
  calendar_tracking_logs: {
    calendar_id: 'addEventModal.calendar',
    date: 'addEventModal.date',
    value: [
      'addEventModal.trackingCompleted',
      { 1: 'calendarPage.done', 0: 'calendarPage.notDone' },
    ],
    notes: 'addEventModal.description',
  },
} satisfies ConflictWords;
