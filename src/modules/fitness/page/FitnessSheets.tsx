/*
 * Chooses the one sheet or flow to draw over the fitness page. The parent holds the choice as an
 * OpenSheet, and this code maps its name to a component and reports back through open and close.
 * The order of the checks sets the priority: generating comes first, then the first run, then the
 * other names. Each component has its own dynamic import.
 */
import { useEffect } from 'react';
import { whenPageIdle } from '@/core/platform/idle';
import { lazySheet } from '@/ui/lazySheet';
import type { CloseSheet } from '@/ui/useSheet';
import type { FitnessTarget } from '../data/targets';
import type { Exercise } from '../rules/exercise';
import { type WeeklyRoutine, weekdayOf } from '../rules/week';
import type { SelectedDay } from './selectedDay';

/**
 * Named because it has two users: lazySheet, and the effect below that loads the workout early. An
 * import that has succeeded isn't fetched again, so the later one reuses the module.
 */
const loadPlayer = async () =>
  (await import('../workout/ActiveWorkoutSession')).ActiveWorkoutSession;

const ActiveWorkoutSession = lazySheet(loadPlayer);
const ExerciseDetailModal = lazySheet(
  async () => (await import('../exercises/ExerciseDetailModal')).ExerciseDetailModal,
);
const FitnessOnboardingFlow = lazySheet(
  async () => (await import('../onboarding/FitnessOnboardingFlow')).FitnessOnboardingFlow,
);
const DayRoutineEditorModal = lazySheet(
  async () => (await import('../editors/DayRoutineEditorModal')).DayRoutineEditorModal,
);
const TargetEditorModal = lazySheet(
  async () => (await import('../editors/TargetEditorModal')).TargetEditorModal,
);
const OneRmProgressionModal = lazySheet(
  async () => (await import('../progress/OneRmProgressionModal')).OneRmProgressionModal,
);
const WeightLogModal = lazySheet(
  async () => (await import('../progress/WeightLogModal')).WeightLogModal,
);
const RoutineDetailsModal = lazySheet(
  async () => (await import('./RoutineDetailsModal')).RoutineDetailsModal,
);

/**
 * The name decides what else is carried: an exercise is required for its sheet, while a target may
 * be left out.
 */
export type OpenSheet =
  | { name: 'month' | 'weight' | 'oneRepMax' | 'details' | 'editor' | 'workout' | 'generate' }
  | { name: 'target'; target?: FitnessTarget }
  | { name: 'exercise'; exercise: Exercise };

interface FitnessSheetsProps {
  isFirstRun: boolean;
  sheet: OpenSheet | undefined;
  open: (sheet: OpenSheet) => void;
  close: CloseSheet;
  /** The sheets that need them wait for the routine. */
  week: WeeklyRoutine | undefined;
  day: SelectedDay | undefined;
}

/** The sheet or flow that is open over the page. */
export function FitnessSheets({ isFirstRun, sheet, open, close, week, day }: FitnessSheetsProps) {
  // False while the day is missing and when its list is empty. As a boolean it lets the effect run
  // on a change between some and none, not on every new day object.
  const hasWorkout = Boolean(day?.plan.exercises.length);
  useEffect(() => {
    // On a first visit, reception may end before the worker holds every file.
    if (hasWorkout) whenPageIdle().then(loadPlayer).catch(console.warn);
  }, [hasWorkout]);

  // The key sets this flow apart from the first-run flow below, so React mounts a new one instead
  // of carrying over the state of the other.
  if (sheet?.name === 'generate')
    return <FitnessOnboardingFlow key="generate" initialMode="auto" onClose={close} />;
  // While this is set, other sheet names have no effect: 'weight' would still show the flow.
  if (isFirstRun) return <FitnessOnboardingFlow onClose={close} />;

  switch (sheet?.name) {
    case 'weight':
      return <WeightLogModal onClose={close} />;
    case 'oneRepMax':
      return <OneRmProgressionModal onClose={close} />;
    case 'target':
      return <TargetEditorModal target={sheet.target} onClose={close} />;
    case 'exercise':
      return <ExerciseDetailModal exercise={sheet.exercise} onClose={close} />;
    case 'details':
      // Without a day nothing is drawn. The name stays set in the parent, so the sheet appears
      // once the day arrives.
      return (
        day && (
          <RoutineDetailsModal
            day={day}
            onStartWorkout={() => open({ name: 'workout' })}
            onClose={close}
          />
        )
      );
    case 'editor':
      // Needs the whole week as well as the day, whose date tells which weekday to edit.
      return (
        week &&
        day && <DayRoutineEditorModal week={week} weekday={weekdayOf(day.date)} onClose={close} />
      );
    case 'workout':
      return day && <ActiveWorkoutSession day={day} onClose={close} />;
    // Covers no open sheet, and also 'month', which has no case here.
    default:
      return null;
  }
}
