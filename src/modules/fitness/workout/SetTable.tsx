/*
 * Lists the sets of one exercise with fields for weight and repetitions and a tick for each. It
 * keeps no state: values come from the running session, and each input reports a changed map
 * through `onChange`, which the session stores. Ticking a set also calls `onSetDone`, from which
 * the player may start a rest.
 */
import type { ComponentProps } from 'react';
import { useTranslation } from '@/core/texts';
import { Tick } from '../page/Tick';
import type { RoutineExercise } from '../rules/week';
import { setKey, type WorkoutSession } from '../rules/workout';

interface SetTableProps {
  entry: RoutineExercise;
  /**
   * The exercise's place in the session's list, which becomes part of every set's key.
   */
  exerciseIndex: number;
  session: WorkoutSession;
  /**
   * The changes are merged one level deep, so a map has to be passed whole. With only the changed
   * key in it, the other sets' values would be lost.
   */
  onChange: (changes: Partial<WorkoutSession>) => void;
  onSetDone: () => void;
}

export function SetTable({ entry, exerciseIndex, session, onChange, onSetDone }: SetTableProps) {
  const { t } = useTranslation();
  const { sets, reps } = entry;
  // Weights and repetitions are kept as typed text, with all but digits, points and commas
  // removed: "82,5kg" is stored as "82,5". An empty field shows its placeholder, which is not a
  // value.
  const { completedSetsMap, weightMap, actualRepsMap } = session;
  // A set is known by its exercise's place and its own, both from 0. With 3 sets the keys are
  // those for 0, 1 and 2, so the order of the exercises must not change during a workout.
  const keys = Array.from({ length: sets }, (_, setIndex) => setKey(exerciseIndex, setIndex));

  return (
    <section>
      <div className="mb-2 flex flex-wrap items-baseline justify-between gap-x-2">
        <h3 className="font-semibold">{t('fitnessPage.workout.table', { sets })}</h3>
        <p className="text-sm text-on-surface-variant">{t('fitnessPage.workout.goal', { reps })}</p>
      </div>
      <ol className="space-y-2">
        {keys.map((key, setIndex) => {
          // Shown counting from 1. It also names the fields and the tick for screen readers, which
          // would otherwise sound alike in every row.
          const name = t('fitnessPage.workout.set', { n: setIndex + 1 });
          // A set never touched has no entry, and one that was unticked holds false; both count as
          // open.
          const isTicked = Boolean(completedSetsMap[key]);
          return (
            <li
              key={key}
              className={`control-card flex flex-wrap items-center justify-end gap-1.5 py-2 pr-1 pl-3 transition-colors ${isTicked ? 'border-primary bg-primary/10' : ''}`}
            >
              <p className="min-w-0 flex-1 basis-14 leading-tight font-semibold">
                {name}
                <span className="block text-xs font-normal text-on-surface-variant">
                  {t('fitnessPage.workout.targetReps', { reps })}
                </span>
              </p>
              <div className="flex flex-wrap items-center justify-end gap-1.5">
                <SetField
                  unit="kg"
                  aria-label={`${name}, kg`}
                  title={t('fitnessPage.workout.weightHint')}
                  placeholder="0"
                  inputMode="decimal"
                  maxLength={6}
                  value={weightMap[key] ?? ''}
                  onChange={({ target }) =>
                    onChange({
                      weightMap: { ...weightMap, [key]: target.value.replace(/[^\d.,]/g, '') },
                    })
                  }
                />
                <SetField
                  unit="reps"
                  aria-label={`${name}, reps`}
                  title={t('fitnessPage.workout.repsHint')}
                  placeholder={String(reps)}
                  inputMode="numeric"
                  maxLength={4}
                  value={actualRepsMap[key] ?? ''}
                  onChange={({ target }) =>
                    onChange({
                      actualRepsMap: {
                        ...actualRepsMap,
                        [key]: target.value.replace(/[^\d.,]/g, ''),
                      },
                    })
                  }
                />
                <Tick
                  label={name}
                  checked={isTicked}
                  onChange={(checked) => {
                    // The tick is reported before the rest begins, so it is already stored when
                    // the timer appears.
                    onChange({ completedSetsMap: { ...completedSetsMap, [key]: checked } });
                    // Taking a tick back is a correction, not a finished set, and starts no rest.
                    if (checked) onSetDone();
                  }}
                />
              </div>
            </li>
          );
        })}
      </ol>
    </section>
  );
}

/**
 * An input with its unit printed inside. The caller's props are spread first, so `autoComplete`
 * and `className` can't be overridden from outside.
 */
function SetField({ unit, ...input }: ComponentProps<'input'> & { unit: string }) {
  return (
    <label className="relative w-[min(4.25rem,28vw)] shrink-0">
      <input
        {...input}
        autoComplete="off"
        className="control-field px-1 pt-1 pb-4 text-center font-semibold tabular-nums placeholder:font-normal"
      />
      <span className="absolute inset-x-0 bottom-0.5 text-center text-xs text-on-surface-variant">
        {unit}
      </span>
    </label>
  );
}
