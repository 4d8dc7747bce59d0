/*
 * Shows a week for reading only, one weekday at a time, and copes with a week that lacks some
 * days. The day strip sets the weekday, the list below follows it, and pressing a row opens the
 * exercise's details. Nothing is reported to the parent.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { useExerciseCatalog } from '../data/catalog';
import { ExerciseDetailModal } from '../exercises/ExerciseDetailModal';
import { ExerciseListItem } from '../exercises/ExerciseListItem';
import { setsAndReps } from '../page/texts';
import { withKeys } from '../rules/editing';
import { type Exercise, findExercise } from '../rules/exercise';
import { type PartialWeek, readExercises, type Weekday } from '../rules/week';
import { DayStrip } from './DayStrip';

export function WeekPreview({ week }: { week: PartialWeek }) {
  const { t } = useTranslation();
  const catalog = useExerciseCatalog().exercises;
  const [weekday, setWeekday] = useState<Weekday>('monday');
  // Undefined keeps the detail sheet closed; its onClose sets that again.
  const [shown, setShown] = useState<Exercise>();
  // Undefined when the week has no such day. That doesn't count as rest: the list branch is taken,
  // and readExercises receives undefined.
  const day = week[weekday];

  return (
    <section aria-label={t('fitnessOnboarding.routinePreview')} className="space-y-3">
      <DayStrip week={week} selected={weekday} onSelect={setWeekday} />
      {day?.isRest ? (
        <EmptyState
          icon="coffee"
          title={t('fitness.restDay')}
          description={t('fitnessOnboarding.restDesc')}
        />
      ) : (
        <ul className="space-y-2">
          {withKeys(readExercises(day?.exercises)).map(({ key, entry }) => {
            // Looked up once for both the row and the detail sheet; sets, reps and rest come from
            // the entry instead.
            const exercise = findExercise(catalog, entry);
            return (
              <ExerciseListItem
                key={key}
                exercise={exercise}
                details={`${setsAndReps(t, entry)} · ${entry.restSeconds}s ${t('fitness.restWord')}`}
                onPress={() => setShown(exercise)}
              />
            );
          })}
        </ul>
      )}
      {shown && <ExerciseDetailModal exercise={shown} onClose={() => setShown(undefined)} />}
    </section>
  );
}
