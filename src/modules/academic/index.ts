export { parseLocalDate } from './rules/dates';
export { placeOf, weekdayOf, weeklySlotsOf } from './rules/schedule';
