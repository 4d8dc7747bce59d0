/*
 * Shows the plan of the selected day as a rest notice, an offer to add exercises, or the rows with
 * buttons to regenerate and edit. Regenerating first asks for a new day based on the profile and
 * then saves it. Editing and choosing an exercise are left to the parent.
 */
import { showToast } from '@/core/notices';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { lazySheet } from '@/ui/lazySheet';
import { PillButton } from '@/ui/PillButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { isTooSoon, useGenerateRoutineDay } from '../data/generation';
import { useFitnessProfile } from '../data/preferences';
import { useSaveDayRoutine } from '../data/routine';
import type { Exercise } from '../rules/exercise';
import { weekdayOf } from '../rules/week';
import type { SelectedDay } from './selectedDay';
import { dayName, exerciseCount } from './texts';

/** The rows bring the term tables and the drawing of the body, which a first visit doesn't need. */
const RoutineRows = lazySheet(async () => (await import('./RoutineRows')).RoutineRows);
/**
 * Height kept free for each exercise, in rem: four exercises reserve 4 × 4.625 = 18.5rem. It is
 * used as a minimum, so taller rows can still grow, but it should be adjusted when the row's
 * height changes.
 */
const ROW_REM = 4.625;

interface DayExercisesProps {
  day: SelectedDay;
  onEdit: () => void;
  onSelect: (exercise: Exercise) => void;
}

/**
 * Rest is checked before the empty list, so a rest day without exercises doesn't offer to add any.
 * RoutineRows stands in the page and not over it, which is why its onClose does nothing.
 */
export function DayExercises({ day: { date, plan }, onEdit, onSelect }: DayExercisesProps) {
  const { t } = useTranslation();
  const profile = useFitnessProfile();
  const generate = useGenerateRoutineDay();
  const save = useSaveDayRoutine();
  // Errors from generating and from saving both end up here. A request made too soon shows the
  // message that came with the error; other failures get one general text.
  const { run, isRunning } = useRunOnce((error) =>
    showError(isTooSoon(error) ? error.message : t('fitnessPage.regenerateFailed')),
  );

  const regenerate = async () => {
    // Runs from 0 for Sunday to 6 for Saturday. The same number goes into the request and the
    // save, so both concern the same weekday.
    const dayOfWeek = date.getDay();
    // The inner await finishes before the save begins, so a failed generation saves nothing.
    // Because dayOfWeek and seen follow the spread, they win over fields of the same name in the
    // generated day. The plan passed as seen is the one on screen when the button was pressed.
    await save.mutateAsync({
      ...(await generate.mutateAsync({ dayOfWeek, params: profile })),
      dayOfWeek,
      seen: plan,
    });
    // Reached only after both steps have succeeded.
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
          {/* Keeps the rows' room, so that the targets below don't jump. */}
          <div style={{ minHeight: `${plan.exercises.length * ROW_REM}rem` }}>
            <RoutineRows entries={plan.exercises} onSelect={onSelect} onClose={() => {}} />
          </div>
        </>
      )}
    </section>
  );
}
