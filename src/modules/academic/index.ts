export { remindersNeeded } from './data/remindersNeeded';
export { parseLocalDate } from './rules/dates';
export { placeOf, weekdayOfSlot, weeklySlotsOf } from './rules/schedule';
