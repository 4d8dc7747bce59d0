/*
 * Lists the entries of a routine as pressable rows, with the sets and reps of the entry beside the
 * exercise it stands for. `withKeys` pairs an entry with its React key, and `findExercise` looks
 * it up in the catalog.
 */
import { useTranslation } from '@/core/texts';
import { useExerciseCatalog } from '../data/catalog';
import { ExerciseListItem } from '../exercises/ExerciseListItem';
import { withKeys } from '../rules/editing';
import { type Exercise, findExercise } from '../rules/exercise';
import type { RoutineExercise } from '../rules/week';
import { setsAndReps } from './texts';

interface RoutineRowsProps {
  entries: RoutineExercise[];
  onSelect: (exercise: Exercise) => void;
  /** Called when the rows can't be fetched. */
  onClose: () => void;
}

export function RoutineRows({ entries, onSelect }: RoutineRowsProps) {
  const { t } = useTranslation();
  const catalog = useExerciseCatalog().exercises;
  return (
    <ul className="space-y-2">
      {withKeys(entries).map(({ key, entry }) => {
        // The row and `onSelect` share this one result, so a press hands over the exercise that
        // was shown, not the routine entry.
        const exercise = findExercise(catalog, entry);
        return (
          <ExerciseListItem
            key={key}
            exercise={exercise}
            details={setsAndReps(t, entry)}
            onPress={() => onSelect(exercise)}
          />
        );
      })}
    </ul>
  );
}
