/*
 * Shows the selected day's plan in a sheet, from which the workout can be started, the day marked
 * as done, or the 1RM history of an exercise opened. Starting is passed to the parent, while
 * completing runs here and closes the sheet afterwards. The footer belongs to the list, so a rest
 * day or an empty plan offers neither action.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { PillButton } from '@/ui/PillButton';
import { Sheet, SheetFooter, type SheetProps } from '@/ui/Sheet';
import { useRunOnce } from '@/ui/useRunOnce';
import { useExerciseCatalog } from '../data/catalog';
import { ExerciseListItem } from '../exercises/ExerciseListItem';
import {
  ExerciseOneRmHistoryModal,
  type LoggedExercise,
} from '../progress/ExerciseOneRmHistoryModal';
import { withKeys } from '../rules/editing';
import { findExercise } from '../rules/exercise';
import { exerciseName } from '../rules/naming';
import { Note } from './parts';
import { type SelectedDay, showSaveFailed, useCompleteDay } from './selectedDay';
import { exerciseCount, setsAndReps } from './texts';

interface RoutineDetailsModalProps extends SheetProps {
  day: SelectedDay;
  /**
   * This sheet doesn't close itself when the workout starts; FitnessSheets answers by asking for
   * the 'workout' sheet in its place.
   */
  onStartWorkout: () => void;
}

export function RoutineDetailsModal({ day, onStartWorkout, onClose }: RoutineDetailsModalProps) {
  const { t, language } = useTranslation();
  const catalog = useExerciseCatalog().exercises;
  // Returns a function whose promise is chained to onClose, so the sheet closes only after
  // success. The button is disabled for future days; on a finished day it changes its look and
  // text but can still be pressed.
  const complete = useCompleteDay(day);
  // A failed completion goes to showSaveFailed and the sheet stays open. While it runs, isRunning
  // marks the button as busy.
  const { run, isRunning } = useRunOnce(showSaveFailed);
  // Holds the entry's own name next to a title in the user's language, and both are spread into
  // the history sheet. Undefined keeps that sheet closed.
  const [history, setHistory] = useState<LoggedExercise>();
  // On a rest day the subtitle evaluates to false instead of a count of exercises.
  const { isRest, exercises } = day.plan;

  return (
    <Sheet
      title={t(isRest ? 'fitness.restDay' : 'fitness.todayTraining')}
      subtitle={!isRest && exerciseCount(t, exercises.length)}
      onClose={onClose}
    >
      {isRest ? (
        <Note icon="self_improvement">{t('fitness.restDesc')}</Note>
      ) : exercises.length === 0 ? (
        <Note icon="event_busy">{t('fitness.noExercises')}</Note>
      ) : (
        <>
          <ul className="space-y-2">
            {withKeys(exercises).map(({ key, entry }) => {
              // One lookup gives the row its exercise and the history its translated title.
              const exercise = findExercise(catalog, entry);
              return (
                <ExerciseListItem
                  key={key}
                  exercise={exercise}
                  details={setsAndReps(t, entry)}
                  actions={
                    <PillButton
                      icon="monitoring"
                      title={t('fitnessPage.oneRm.openHistory')}
                      onClick={() =>
                        setHistory({ name: entry.name, title: exerciseName(exercise, language) })
                      }
                    >
                      1RM
                    </PillButton>
                  }
                />
              );
            })}
          </ul>
          <SheetFooter>
            <PillButton
              tone="filled"
              icon="play_arrow"
              onClick={onStartWorkout}
              className="min-w-fit"
            >
              {t('fitness.startWorkout')}
            </PillButton>
            <PillButton
              tone={day.isDone ? 'tonal' : 'outlined'}
              icon={day.isDone ? 'check_circle' : 'done_all'}
              disabled={day.isFuture}
              isBusy={isRunning}
              onClick={() => void run(() => complete().then(onClose))}
              className="min-w-fit"
            >
              {t(day.isDone ? 'fitness.completed' : 'fitness.finishRoutine')}
            </PillButton>
          </SheetFooter>
        </>
      )}
      {history && <ExerciseOneRmHistoryModal {...history} onClose={() => setHistory(undefined)} />}
    </Sheet>
  );
}
