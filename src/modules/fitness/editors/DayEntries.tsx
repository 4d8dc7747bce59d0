/*
 * Lists the exercises of a day with controls to move, delete and dose them. The component keeps no
 * copy of the list: each edit builds a new array and hands it to `onChange`, and the result shows
 * once the parent passes it back as `entries`. The catalog serves only to find the exercise behind
 * an entry, for its name and its details.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { Select } from '@/ui/Select';
import { useExerciseCatalog } from '../data/catalog';
import { ExerciseDetailModal } from '../exercises/ExerciseDetailModal';
import { moveEntry, withKeys } from '../rules/editing';
import { type Exercise, findExercise } from '../rules/exercise';
import { exerciseName } from '../rules/naming';
import type { RoutineExercise } from '../rules/week';
import { Dose, Doses } from './Doses';

/**
 * Choices on offer, not limits: an entry may hold another value, which is then added to its own
 * list below.
 */
const REST_SECONDS = [30, 45, 60, 90, 120];

interface DayEntriesProps {
  entries: RoutineExercise[];
  onChange: (entries: RoutineExercise[]) => void;
}

export function DayEntries({ entries, onChange }: DayEntriesProps) {
  const { t, language } = useTranslation();
  const catalog = useExerciseCatalog().exercises;
  // Holds the exercise itself rather than its index, so an open dialog doesn't switch to another
  // one when the list changes.
  const [shown, setShown] = useState<Exercise>();

  return (
    <>
      <ol className="space-y-3">
        {withKeys(entries).map(({ key, entry }, index) => {
          const exercise = findExercise(catalog, entry);
          // Shared by the steppers and the rest control. `with` copies the array and replaces one
          // place, so `index` must mean the same entry in `entries` as in the keyed list;
          // `withKeys` may not reorder or filter.
          const change = (changed: RoutineExercise) => onChange(entries.with(index, changed));
          // Without the entry's own value the select would have no option to show for it. A rest
          // of 75 gives 30, 45, 60, 75, 90, 120, while 60 is already there and the set keeps it
          // once. The comparison is numeric because the default sort goes by text and would put
          // 120 before 30.
          const rests = [...new Set([...REST_SECONDS, entry.restSeconds])].sort((a, b) => a - b);
          return (
            <li key={key} className="control-card">
              <div className="flex flex-wrap items-center justify-end py-1 pr-1 pl-3">
                <h4 className="min-w-0 flex-1 basis-28 py-2 leading-snug font-semibold">
                  <span className="text-primary">{index + 1}.</span>{' '}
                  {exerciseName(exercise, language)}
                </h4>
                <div className="flex *:w-10">
                  <IconButton
                    icon="info"
                    size={20}
                    label={t('fitnessPage.exercise.details')}
                    onPress={() => setShown(exercise)}
                  />
                  <IconButton
                    icon="arrow_upward"
                    size={20}
                    label={t('fitnessPage.moveUp')}
                    disabled={index === 0}
                    onPress={() => onChange(moveEntry(entries, index, -1))}
                  />
                  <IconButton
                    icon="arrow_downward"
                    size={20}
                    label={t('fitnessPage.moveDown')}
                    disabled={index === entries.length - 1}
                    onPress={() => onChange(moveEntry(entries, index, 1))}
                  />
                  <IconButton
                    icon="delete"
                    size={20}
                    variant="danger"
                    label={t('common.delete')}
                    onPress={() => onChange(entries.toSpliced(index, 1))}
                    onClickCapture={ignoreSecondPress}
                  />
                </div>
              </div>
              <Doses entry={entry} onChange={change}>
                <Dose label={t('fitness.restWord')}>
                  <Select
                    ariaLabel={t('fitness.restWord')}
                    value={entry.restSeconds}
                    onChange={(restSeconds) => change({ ...entry, restSeconds })}
                    options={rests.map((value) => ({
                      value,
                      label: `${value} ${t('fitness.secShort')}`,
                    }))}
                    className="min-h-11 border-transparent bg-surface-container py-0 pr-9! pl-3 text-sm font-semibold"
                  />
                </Dose>
              </Doses>
            </li>
          );
        })}
      </ol>
      {shown && <ExerciseDetailModal exercise={shown} onClose={() => setShown(undefined)} />}
    </>
  );
}
