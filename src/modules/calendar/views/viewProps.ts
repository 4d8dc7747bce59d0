import type { DayKey } from '@/core/dates';
import type { EntriesByDay } from '../rules/days';
import type { Calendar, CalendarEntry } from '../rules/entry';

export interface ViewProps {
  days: EntriesByDay;
  habits: Calendar[];
  selectedDate: Date;
  onEventClick: (entry: CalendarEntry) => void;
}

export interface GridProps extends ViewProps {
  onDateSelect: (date: Date) => void;
  onEventDrop: (entryId: string, day: DayKey) => void;
}
