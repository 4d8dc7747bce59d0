/*
 * Shows the exercises chosen for one weekday in a sheet, where they can be removed or more can be
 * added from the library. The caller owns the list: a pick in the library and a press on a row's
 * remove button both go through onExerciseSelect, and the result comes back as selectedExercises.
 * Changes therefore don't wait for the confirm button, which only closes the sheet.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { lazySheet } from '@/ui/lazySheet';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { useExerciseCatalog } from '../data/catalog';
import { Note } from '../page/parts';
import { dayName } from '../page/texts';
import { withKeys } from '../rules/editing';
import { type Exercise, findExercise } from '../rules/exercise';
import { exerciseName } from '../rules/naming';
import type { RoutineExercise, Weekday } from '../rules/week';

/**
 * The import sits in a function, so the library's code is requested apart from this sheet's.
 */
const ExerciseLibraryModal = lazySheet(
  async () => (await import('../exercises/ExerciseLibraryModal')).ExerciseLibraryModal,
);

interface OnboardingExercisePickerModalProps {
  dayKey: Weekday;
  /**
   * Order matters, as rows are numbered by position: the entry at index 0 is shown as "1.".
   */
  selectedExercises: RoutineExercise[];
  /** The caller adds the exercise to the day, or removes it if it is there. */
  onExerciseSelect: (exercise: Exercise) => void;
  onClose: () => void;
}

/**
 * A row's remove button rebuilds an exercise from the entry's exerciseId and name, because the
 * callback takes an exercise and not a position. The library needs less and gets just the ids.
 */
export function OnboardingExercisePickerModal({
  dayKey,
  selectedExercises,
  onExerciseSelect,
  onClose,
}: OnboardingExercisePickerModalProps) {
  const { t, language } = useTranslation();
  const catalog = useExerciseCatalog().exercises;
  // The library has its own onClose that only resets this flag, so closing it leads back to the
  // list and doesn't end the picking.
  const [isLibraryOpen, setLibraryOpen] = useState(false);

  return (
    <Sheet
      title={t('fitnessOnboarding.selectExercises')}
      subtitle={dayName(t, dayKey)}
      onClose={onClose}
    >
      <PillButton icon="search" onClick={() => setLibraryOpen(true)}>
        {t('fitnessOnboarding.browse')}
      </PillButton>
      <h3 className="font-semibold">
        {t('fitness.selectedExercises')} ({selectedExercises.length})
      </h3>
      {selectedExercises.length === 0 ? (
        <Note icon="fitness_center">{t('fitness.noExercisesSelected')}</Note>
      ) : (
        <ol className="space-y-2">
          {withKeys(selectedExercises).map(({ key, entry }, index) => (
            <li key={key} className="control-card flex items-center gap-2 py-1 pr-1 pl-4">
              <span className="font-semibold text-primary">{index + 1}.</span>
              <span className="min-w-0 flex-1">
                {exerciseName(findExercise(catalog, entry), language)}
              </span>
              <IconButton
                icon="close"
                label={t('common.delete')}
                onPress={() => onExerciseSelect({ id: entry.exerciseId, name: entry.name })}
                onClickCapture={ignoreSecondPress}
              />
            </li>
          ))}
        </ol>
      )}
      <SheetFooter>
        <PrimaryButton onClick={onClose}>{t('fitnessOnboarding.confirm')}</PrimaryButton>
      </SheetFooter>
      {isLibraryOpen && (
        <ExerciseLibraryModal
          selectedExercises={selectedExercises.map((entry) => entry.exerciseId)}
          onSelect={onExerciseSelect}
          onClose={() => setLibraryOpen(false)}
        />
      )}
    </Sheet>
  );
}
