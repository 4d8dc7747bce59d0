import { showToast } from '@/core/notices';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { useRunOnce } from '@/ui/useRunOnce';
import { useExerciseCatalog } from '../data/catalog';
import { isTooSoon, useGenerateRoutineDay } from '../data/generation';
import { useFitnessProfile } from '../data/preferences';
import { useSaveDayRoutine } from '../data/routine';
import { ExerciseListItem } from '../exercises/ExerciseListItem';
import { withKeys } from '../rules/editing';
import { type Exercise, findExercise } from '../rules/exercise';
import { weekdayOf } from '../rules/week';
import { PillButton } from './parts';
import type { SelectedDay } from './selectedDay';
import { dayName, exerciseCount, setsAndReps } from './texts';

interface DayExercisesProps {
  day: SelectedDay;
  onEdit: () => void;
  onSelect: (exercise: Exercise) => void;
}

export function DayExercises({ day: { date, plan }, onEdit, onSelect }: DayExercisesProps) {
  const { t } = useTranslation();
  const catalog = useExerciseCatalog({ enabled: plan.exercises.length > 0 }).exercises;
  const profile = useFitnessProfile();
  const generate = useGenerateRoutineDay();
  const save = useSaveDayRoutine();
  const { run, isRunning } = useRunOnce((error) =>
    showToast({
      message: isTooSoon(error) ? error.message : t('fitnessPage.regenerateFailed'),
      icon: 'error',
    }),
  );

  const regenerate = async () => {
    const dayOfWeek = date.getDay();
    await save.mutateAsync({
      ...(await generate.mutateAsync({ dayOfWeek, params: profile })),
      dayOfWeek,
    });
    showToast({ message: t('fitnessPage.regenerated'), icon: 'auto_awesome' });
  };

  return (
    <section>
      <h2 className="mb-2 flex flex-wrap items-baseline justify-between gap-x-2 text-lg font-semibold">
        {t('fitnessPage.dayExercises')}{' '}
        <span className="text-sm font-medium text-on-surface-variant">
          {dayName(t, weekdayOf(date))}
        </span>
      </h2>
      {plan.isRest ? (
        <EmptyState
          icon="coffee"
          title={t('fitness.restDay')}
          description={t('fitnessPage.plannedRecovery')}
        />
      ) : plan.exercises.length === 0 ? (
        <EmptyState
          icon="event_busy"
          title={t('fitness.noExercisesForDay')}
          description={t('fitnessPage.noExercisesDesc')}
          retryText={t('fitness.addExercises')}
          onRetry={onEdit}
        />
      ) : (
        <>
          <div className="mb-2 flex flex-wrap items-center *:[button]:px-2.5">
            <p className="mr-auto text-sm text-on-surface-variant">
              {exerciseCount(t, plan.exercises.length)}
            </p>
            <PillButton
              tone="plain"
              icon="refresh"
              isBusy={isRunning}
              onClick={() => void run(regenerate)}
            >
              {t('fitness.regenerateDay')}
            </PillButton>
            <PillButton icon="edit" onClick={onEdit}>
              {t('common.edit')}
            </PillButton>
          </div>
          <ul className="space-y-2">
            {withKeys(plan.exercises).map(({ key, entry }) => {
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
        </>
      )}
    </section>
  );
}
