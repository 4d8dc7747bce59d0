export { useCalendarEvents } from './data/entries';
export {
  allDayText,
  type CalendarEntry,
  endText,
  entryTarget,
  isAllDay,
  shownDescription,
} from './rules/entry';
