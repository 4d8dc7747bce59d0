import type { DayKey } from '@/core/dates';
import type { EntriesByDay } from '../rules/days';
import type { Calendar, CalendarEntry } from '../rules/entry';

export interface ViewProps {
  days: EntriesByDay;
  habits: Calendar[];
  /** The logs of the habits, whatever the filter: a habit that is done must not look open. */
  marks: EntriesByDay;
  selectedDate: Date;
  onEventClick: (entry: CalendarEntry) => void;
}

export interface GridProps extends ViewProps {
  onDateSelect: (date: Date) => void;
  onEventDrop: (entryId: string, day: DayKey) => void;
}
