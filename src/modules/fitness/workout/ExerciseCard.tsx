/*
 * Presents the exercise whose turn it is, with name, tags and picture, and offers its instructions
 * and a rest. Its only state is whether the instructions are open; the rest itself is run by the
 * parent through `onRest`.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { lazySheet } from '@/ui/lazySheet';
import { PillButton } from '@/ui/PillButton';
import { useExerciseCatalog } from '../data/catalog';
import { Tags } from '../exercises/ExerciseListItem';
import { ExercisePicture } from '../exercises/ExercisePicture';
import { findExercise } from '../rules/exercise';
import { exerciseName, localizedExerciseField } from '../rules/naming';
import type { RoutineExercise } from '../rules/week';

/**
 * The instructions are a separate chunk, imported only when needed. The module exports the
 * component by name, so it is picked out here.
 */
const ExerciseDetailModal = lazySheet(
  async () => (await import('../exercises/ExerciseDetailModal')).ExerciseDetailModal,
);

interface ExerciseCardProps {
  entry: RoutineExercise;
  /**
   * `n` counts from 1: the player passes its index plus one.
   */
  position: { n: number; total: number };
  /**
   * Only for the button's label. The player computes it once and starts the timer with the same
   * value.
   */
  restSeconds: number;
  onRest: () => void;
}

export function ExerciseCard({ entry, position, restSeconds, onRest }: ExerciseCardProps) {
  const { t, language } = useTranslation();
  // The entry comes from the routine, and its texts and picture from the catalogue. There is no
  // branch here for an entry that the catalogue lacks, so `findExercise` has to answer for that
  // too.
  const exercise = findExercise(useExerciseCatalog().exercises, entry);
  // The player keys this part by exercise, so moving to another one starts with the instructions
  // closed.
  const [isExplaining, setExplaining] = useState(false);

  return (
    <section className="control-card p-4">
      <div className="flex flex-wrap gap-3">
        <div className="min-w-0 flex-1 basis-32">
          <div aria-live="polite">
            <p className="text-sm font-semibold text-primary">
              {t('fitnessPage.workout.position', position)}
            </p>
            <h2 className="mb-2 text-lg leading-tight font-bold">
              {exerciseName(exercise, language)}
            </h2>
          </div>
          <Tags
            texts={[
              localizedExerciseField(exercise, 'body_part', language),
              localizedExerciseField(exercise, 'equipment', language),
            ]}
          />
        </div>
        <ExercisePicture exercise={exercise} className="size-20 min-[22.5rem]:size-28 sm:size-36" />
      </div>
      <div className="mt-3 flex flex-wrap gap-2 *:grow *:px-2">
        <PillButton icon="info" onClick={() => setExplaining(true)}>
          {t('fitnessPage.workout.instructions')}
        </PillButton>
        <PillButton icon="timer" title={t('fitness.startTimer')} onClick={onRest}>
          {t('fitnessPage.workout.rest', { seconds: restSeconds })}
        </PillButton>
      </div>
      {isExplaining && (
        <ExerciseDetailModal exercise={exercise} onClose={() => setExplaining(false)} />
      )}
    </section>
  );
}
