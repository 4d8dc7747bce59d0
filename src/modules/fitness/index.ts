export {
  useChecklistStatus,
  useFitnessDayProgress,
  useFitnessDayStatuses,
  useUpsertFitnessDayStatus,
} from './data/days';
export { useFitnessWeeklyRoutine } from './data/routine';
export { UnsentWorkouts } from './data/unsent';
export type { FitnessDayStatus } from './rules/dayRecords';
export { WEEKDAYS, type Weekday, weekdayOf } from './rules/week';
