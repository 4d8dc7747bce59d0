export { useDueClasses } from './data/dueClasses';
export { parseLocalDate } from './rules/dates';
export { placeOf, weekdayOf, weeklySlotsOf } from './rules/schedule';
