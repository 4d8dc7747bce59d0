/*
 * A searchable, paged list of the exercise catalogue, from which exercises are added to or removed
 * from the caller's selection. Typed text reaches the search after a pause, while filters and page
 * turns reach it at once; text, filters and page together decide which page is queried. The
 * selection itself belongs to the caller: a press on a row's button only reports the exercise and
 * shows a toast. Pressing the row opens the details in a second sheet.
 */
import { useEffect, useState } from 'react';
import { showToast } from '@/core/notices';
import { useTranslation } from '@/core/texts';
import { Collapse } from '@/ui/Collapse';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { QueryFallback } from '@/ui/ListState';
import { PillButton } from '@/ui/PillButton';
import { SearchInput } from '@/ui/SearchInput';
import { Sheet } from '@/ui/Sheet';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useExercisePage } from '../data/catalog';
import { Loading, Note } from '../page/parts';
import { difficultyOf, type Exercise } from '../rules/exercise';
import { exerciseName } from '../rules/naming';
import { ExerciseDetailModal } from './ExerciseDetailModal';
import { ExerciseListItem, ExerciseTags } from './ExerciseListItem';
import { type Choices, FilterRow } from './LibraryFilters';

/**
 * How long the typing must rest before the text is searched for.
 */
const TYPING_PAUSE_MS = 300;

interface ExerciseLibraryModalProps {
  /** The ids that are already chosen. */
  selectedExercises: string[];
  /** Also called for a chosen exercise, which the caller then removes. */
  onSelect: (exercise: Exercise) => void;
  onClose: () => void;
}

export function ExerciseLibraryModal({
  selectedExercises,
  onSelect,
  onClose,
}: ExerciseLibraryModalProps) {
  const { t, language } = useTranslation();
  // What the search box shows at this moment; `text` below is what is really searched for and
  // follows later.
  const [typed, setTyped] = useState('');
  // Held in one state because a new text or filter must also return to page 0. As one update, no
  // query is made for the new filter with the old page number.
  const [{ text, choices, page }, setSearch] = useState({
    text: '',
    choices: {} as Choices,
    page: 0,
  });
  const [isPanelOpen, setPanelOpen] = useState(false);
  // The exercise whose details are open; undefined while that sheet is closed.
  const [shown, setShown] = useState<Exercise>();

  // Each keystroke clears the timer of the one before. With keys at 0 ms and 100 ms, the first
  // timer is dropped and the search changes once, at 400 ms. The cleanup also stops a timer that
  // is pending when the sheet closes.
  useEffect(() => {
    // Compared after trimming: adding a space to "squat" returns the same state object, so the
    // page is kept. The run on mount changes nothing either, as both texts are empty.
    const words = typed.trim();
    const timer = setTimeout(
      () =>
        setSearch((search) =>
          search.text === words ? search : { ...search, text: words, page: 0 },
        ),
      TYPING_PAUSE_MS,
    );
    return () => clearTimeout(timer);
  }, [typed]);

  // Difficulty is kept out of the query and applied below to the rows of the loaded page.
  const { difficulty, ...filters } = choices;
  const query = useExercisePage({ ...filters, text, page });
  const { content = [], totalPages = 1, totalElements = 0 } = query.data ?? {};
  const rows = content.filter((row) => !difficulty || difficultyOf(row) === difficulty);
  // Also true while placeholder rows are shown for a query that is still running. The page buttons
  // are then disabled, so the page can't be turned on the strength of an old `totalPages`.
  const isLoading = query.isPending || query.isPlaceholderData;
  // Looks at `typed`, not `text`, so the button for clearing appears with the first key and not
  // after the pause. A filter set back to undefined doesn't count.
  const isFiltered = typed !== '' || Object.values(choices).some(Boolean);
  // The number stands for the clear button, which is there at 1 and gone at 0. The row holding
  // this ref has a `tabIndex` of -1, so it can take focus from code; `turn` scrolls to it as well.
  const top = useFocusAfterRemoval<HTMLDivElement>(Number(isFiltered));

  const chips = {
    choices,
    // A new choice starts at page 0, since the narrower result may not reach the current page.
    onChange: (next: Choices) => setSearch({ text, choices: next, page: 0 }),
  };
  // Both must be emptied: with `typed` alone the old text would be searched until the pause ends,
  // and with `text` alone the box would stay filled. The timer that follows finds equal texts and
  // does nothing.
  const clear = () => {
    setTyped('');
    setSearch({ text: '', choices: {}, page: 0 });
  };
  // Doesn't check the range; the buttons do. With 3 pages, "next" is disabled at page 2, because 2
  // + 1 >= 3, and "previous" at page 0.
  const turn = (step: number) => {
    setSearch({ text, choices, page: page + step });
    top.current?.scrollIntoView({ block: 'nearest' });
  };
  // `onSelect` is called in both directions. `wasChosen` is the state from before the press and
  // only picks the wording and icon of the toast.
  const toggle = (exercise: Exercise, wasChosen: boolean) => {
    onSelect(exercise);
    showToast({
      message: t(`fitnessPage.browser.${wasChosen ? 'removed' : 'added'}`, {
        name: exerciseName(exercise, language),
      }),
      icon: wasChosen ? 'remove_circle' : 'check_circle',
    });
  };

  return (
    <Sheet
      wide
      tall
      title={t('fitness.addExercise')}
      subtitle={t('fitnessPage.browser.subtitle', {
        page: page + 1,
        pages: totalPages,
        total: totalElements,
      })}
      onClose={onClose}
    >
      <div
        ref={top}
        tabIndex={-1}
        className="flex flex-wrap items-center gap-2 outline-none *:first:flex-1 *:first:basis-40"
      >
        <SearchInput placeholder={t('fitness.searchExercise')} value={typed} onChange={setTyped} />
        <PillButton
          icon="filter_list"
          tone={isFiltered || isPanelOpen ? 'filled' : 'outlined'}
          aria-expanded={isPanelOpen}
          onClick={() => setPanelOpen(!isPanelOpen)}
        >
          <span className="max-[22.5rem]:sr-only">{t('fitnessPage.browser.filters')}</span>
        </PillButton>
      </div>
      <div>
        <FilterRow field="category" {...chips} />
        <Collapse isOpen={isPanelOpen}>
          <div className="space-y-2 pt-2">
            <FilterRow field="bodyPart" {...chips} />
            <FilterRow field="equipment" {...chips} />
            <FilterRow field="difficulty" {...chips} />
          </div>
        </Collapse>
      </div>
      <div className="-my-2 flex min-h-11 flex-wrap items-center justify-between gap-x-2 text-sm text-on-surface-variant">
        <span role="status">
          {isLoading
            ? t('common.loading')
            : `${t('fitness.pageWord')} ${page + 1}: ${content.length} ${t('fitness.exercisesOnScreen')}`}
        </span>
        {isFiltered && (
          <PillButton tone="plain" onClick={clear}>
            {t(isPanelOpen ? 'fitness.clearAllFilters' : 'fitness.clearFilters')}
          </PillButton>
        )}
      </div>
      <div className="md:min-h-96">
        {!query.data ? (
          <QueryFallback
            query={query}
            loading={<Loading>{t('fitness.loadingExercises')}</Loading>}
          />
        ) : rows.length === 0 ? (
          <Note icon="search_off">{t('fitness.noExercisesWithFilters')}</Note>
        ) : (
          <ul aria-busy={isLoading} className="space-y-2">
            {rows.map((exercise) => {
              // Compared by `id`, so the caller's list must hold that field and not `exerciseId`.
              const isChosen = selectedExercises.includes(exercise.id);
              return (
                <ExerciseListItem
                  key={exercise.id}
                  exercise={exercise}
                  details={<ExerciseTags exercise={exercise} />}
                  isSelected={isChosen}
                  onPress={() => setShown(exercise)}
                  actions={
                    <>
                      <IconButton
                        icon="info"
                        label={t('fitnessPage.exercise.details')}
                        onPress={() => setShown(exercise)}
                        className="max-sm:hidden"
                      />
                      <IconButton
                        onClickCapture={ignoreSecondPress}
                        icon={isChosen ? 'check' : 'add'}
                        variant={isChosen ? 'filled' : 'tonal'}
                        label={t(`fitnessPage.browser.${isChosen ? 'remove' : 'add'}`, {
                          name: exerciseName(exercise, language),
                        })}
                        onPress={() => toggle(exercise, isChosen)}
                      />
                    </>
                  }
                />
              );
            })}
          </ul>
        )}
      </div>
      <div
        data-footer
        className="flex flex-wrap items-center justify-between gap-2 text-sm *:[button]:px-3"
      >
        <PillButton tone="outlined" disabled={isLoading || page === 0} onClick={() => turn(-1)}>
          {t('common.prev')}
        </PillButton>
        <span className="flex-1 text-center">
          {t('fitness.pageWord')} {page + 1} {t('fitness.ofWord')} {totalPages}
        </span>
        <PillButton
          tone="outlined"
          disabled={isLoading || page + 1 >= totalPages}
          onClick={() => turn(1)}
        >
          {t('common.next')}
        </PillButton>
      </div>
      {shown && <ExerciseDetailModal exercise={shown} onClose={() => setShown(undefined)} />}
    </Sheet>
  );
}
