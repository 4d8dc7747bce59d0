import { type ComponentProps, lazy, Suspense } from 'react';
import type { CloseSheet } from '@/ui/useSheet';
import type { FitnessTarget } from '../data/targets';
import { TargetEditorModal } from '../editors/TargetEditorModal';
import { ExerciseDetailModal } from '../exercises/ExerciseDetailModal';
import { OneRmProgressionModal } from '../progress/OneRmProgressionModal';
import { WeightLogModal } from '../progress/WeightLogModal';
import type { Exercise } from '../rules/exercise';
import { type WeeklyRoutine, weekdayOf } from '../rules/week';
import { ActiveWorkoutSession } from '../workout/ActiveWorkoutSession';
import { RoutineDetailsModal } from './RoutineDetailsModal';
import type { SelectedDay } from './selectedDay';

// What a workout needs isn't lazy: on a first visit, reception may end before the worker holds every file.
const FitnessOnboardingFlow = lazy(() =>
  import('../onboarding/FitnessOnboardingFlow').then((file) => ({
    default: file.FitnessOnboardingFlow,
  })),
);
const FullCalendarModal = lazy(() =>
  import('@/ui/FullCalendarModal').then((file) => ({ default: file.FullCalendarModal })),
);
const DayRoutineEditorModal = lazy(() =>
  import('../editors/DayRoutineEditorModal').then((file) => ({
    default: file.DayRoutineEditorModal,
  })),
);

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
  month: Omit<ComponentProps<typeof FullCalendarModal>, 'isOpen' | 'onClose'>;
}

export const FitnessSheets = (props: FitnessSheetsProps) => (
  <Suspense>
    <OpenedSheet {...props} />
  </Suspense>
);

function OpenedSheet({ isFirstRun, sheet, open, close, week, day, month }: FitnessSheetsProps) {
  if (sheet?.name === 'generate')
    return <FitnessOnboardingFlow key="generate" initialMode="auto" onComplete={close} />;
  if (isFirstRun) return <FitnessOnboardingFlow onComplete={close} />;

  switch (sheet?.name) {
    case 'month':
      return <FullCalendarModal {...month} isOpen onClose={close} />;
    case 'weight':
      return <WeightLogModal onClose={close} />;
    case 'oneRepMax':
      return <OneRmProgressionModal onClose={close} />;
    case 'target':
      return <TargetEditorModal target={sheet.target} onClose={close} />;
    case 'exercise':
      return <ExerciseDetailModal exercise={sheet.exercise} onClose={close} />;
    case 'details':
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
      return (
        week &&
        day && <DayRoutineEditorModal week={week} weekday={weekdayOf(day.date)} onClose={close} />
      );
    case 'workout':
      return day && <ActiveWorkoutSession day={day} onClose={close} />;
    default:
      return null;
  }
}
