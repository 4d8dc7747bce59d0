export { useCalendarEvents } from './data/entries';
export { type CalendarEntry, entryTarget, isAllDay, shownDescription } from './rules/entry';
