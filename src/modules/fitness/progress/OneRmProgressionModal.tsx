/*
 * Lists the logged exercises with their greatest weight and best estimate, narrows them by a
 * search text and opens the history of a chosen one. Logs pass through `progressionOf`, are joined
 * with the catalog for a title, and are then filtered. The history sheet is rendered inside this
 * one, so the search text is still there when it closes.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { QueryFallback } from '@/ui/ListState';
import { SearchInput } from '@/ui/SearchInput';
import { Sheet } from '@/ui/Sheet';
import { useExerciseCatalog } from '../data/catalog';
import { useWorkoutLogs } from '../data/days';
import { readFormula } from '../data/preferences';
import { ExerciseListItem } from '../exercises/ExerciseListItem';
import { Loading, Note } from '../page/parts';
import { findExercise, hasWords } from '../rules/exercise';
import { exerciseName } from '../rules/naming';
import { progressionOf } from '../rules/oneRepMax';
import { ExerciseOneRmHistoryModal, type LoggedExercise } from './ExerciseOneRmHistoryModal';

export function OneRmProgressionModal({ onClose }: { onClose: () => void }) {
  const { t, language } = useTranslation();
  const logs = useWorkoutLogs();
  const { exercises } = useExerciseCatalog();
  const [search, setSearch] = useState('');
  // Doubles as the open state of the history sheet: undefined means closed.
  const [shown, setShown] = useState<LoggedExercise>();

  // Kept between renders so that typing in the search field repeats just the filter, not the pass
  // over the logs and the catalog lookups.
  const entries = useMemo(
    () =>
      progressionOf(logs.data ?? {}, readFormula()).map((entry) => {
        // The entry's own `name` is kept beside the translated title, because the history sheet
        // finds the sets by that stored name.
        const exercise = findExercise(exercises, entry);
        return { ...entry, exercise, title: exerciseName(exercise, language) };
      }),
    [logs.data, exercises, language],
  );
  // Searches title and stored name together, so an exercise can be found by the name in the logs
  // even if its title is in another language.
  const found = entries.filter(({ name, title }) => hasWords(`${title} ${name}`, search));

  // Missing logs are tested before an empty result, so loading isn't reported as a lack of
  // entries. For an empty result the search text decides the wording: no match if something was
  // typed, no logs if not. A press on the row and its chart button do the same.
  return (
    <Sheet
      tall
      title={t('fitnessPage.oneRm.listTitle')}
      subtitle={t('fitnessPage.oneRm.listDesc')}
      onClose={onClose}
    >
      <SearchInput
        placeholder={t('fitnessPage.oneRm.search')}
        value={search}
        onChange={setSearch}
      />
      {!logs.data ? (
        <QueryFallback
          query={logs}
          loading={<Loading>{t('fitnessPage.oneRm.loadingList')}</Loading>}
        />
      ) : found.length === 0 ? (
        <Note icon="monitoring">
          {t(search ? 'fitnessPage.oneRm.noMatch' : 'fitnessPage.oneRm.noLogs')}
        </Note>
      ) : (
        <ul className="space-y-2">
          {found.map(({ name, title, exercise, maxWeight, max1RM }) => (
            <ExerciseListItem
              key={name}
              exercise={exercise}
              details={`${t('fitnessPage.oneRm.max', { weight: maxWeight })} · ${t('fitnessPage.oneRm.best', { weight: max1RM })}`}
              onPress={() => setShown({ name, title })}
              actions={
                <IconButton
                  icon="show_chart"
                  variant="tonal"
                  label={t('fitnessPage.oneRm.showChart')}
                  onPress={() => setShown({ name, title })}
                />
              }
            />
          ))}
        </ul>
      )}
      {shown && <ExerciseOneRmHistoryModal {...shown} onClose={() => setShown(undefined)} />}
    </Sheet>
  );
}
