export { useCalendarEvents } from './data/entries';
export {
  type CalendarEntry,
  endText,
  entryTarget,
  isAllDay,
  shownDescription,
} from './rules/entry';
