export { parseLocalDate } from './rules/dates';
export { placeOf, type ScheduleSlot, weekdayOf, weeklySlotsOf } from './rules/schedule';
