export {
  useChecklistStatus,
  useFitnessDayProgress,
  useFitnessDayStatuses,
  useUpsertFitnessDayStatus,
} from './data/days';
export { useFitnessWeeklyRoutine } from './data/routine';
export { UnsentWorkouts } from './data/unsent';
export { type Weekday, weekdayOf } from './rules/week';
