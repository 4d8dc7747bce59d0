/*
 * Lists the habits with their ticks for the selected day, the share that is done, and a form for a
 * new one. Habits and the day's logs are separate queries that are joined here by habit id; the
 * rows get the result as `isDone`. The form stays mounted in a fold below the header, and its
 * draft lives in HabitForm.
 */
import { useRef, useState } from 'react';
import type { DayKey } from '@/core/dates';
import { randomUuid } from '@/core/ids';
import { useTranslation } from '@/core/texts';
import { Collapse } from '@/ui/Collapse';
import { usePageRequest } from '@/ui/chrome/pageRequests';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ListState, QueryFallback } from '@/ui/ListState';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ProgressBar } from '@/ui/Progress';
import { Spinner } from '@/ui/Spinner';
import { TextInput } from '@/ui/TextInput';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useRunOnce } from '@/ui/useRunOnce';
import { useCreateHabit, useHabitLogs, useHabits } from '../data/habits';
import { reportFailure } from '../feedback';
import { shareOf } from '../rules/day';
import { ACCENTS, Card } from './Card';
import { HabitRow } from './HabitRow';

/**
 * Changing the day swaps only the logs; the habits are the same for each day.
 */
export function HabitsSection({ selectedDate }: { selectedDate: DayKey }) {
  const { t } = useTranslation();
  const habits = useHabits();
  const logs = useHabitLogs(selectedDate);
  // Set by the header's button, by the one in the empty list and by `closeForm`.
  const [isAdding, setAdding] = useState(false);
  // The search asks the server, which may know a habit that the cached list doesn't.
  usePageRequest('openHabitId', () => void habits.refetch());
  // Watches the number of habits to place the focus once a row is gone, as the pressed delete
  // button goes with it. The container has a `tabIndex` of -1, so code can focus it while the Tab
  // key passes it by.
  const list = useFocusAfterRemoval<HTMLDivElement>(habits.data?.length ?? 0);
  const addButton = useRef<HTMLButtonElement>(null);
  // Used after saving and on cancel. The focus was inside the form that now folds, so it goes back
  // to the button that opens it, without scrolling the page.
  const closeForm = () => {
    setAdding(false);
    addButton.current?.focus({ preventScroll: true });
  };

  // A log can exist with `completed` false, so its presence alone is no tick. Without data the set
  // is empty.
  const ticked = new Set(logs.data?.filter((log) => log.completed).map((log) => log.habit_id));
  const total = habits.data?.length ?? 0;
  // Counts habits and not logs, so a log whose habit is no longer in the list is left out. With 4
  // habits and 3 completed logs, one of them for a missing habit, 2 are done and the share is 50%.
  const done = habits.data?.filter(({ id }) => ticked.has(id)).length ?? 0;
  const percent = shareOf(done, total);
  // Both queries must have answered. With the habits alone, the subtitle would claim that none of
  // them is done.
  const isKnown = habits.data && logs.data;

  return (
    <Card
      icon="local_fire_department"
      accent={ACCENTS.habits}
      title={t('selfcarePage.habits.title')}
      subtitle={isKnown ? t('selfcarePage.habits.count', { done, total, percent }) : '–'}
      aside={
        <IconButton
          ref={addButton}
          variant="tonal"
          icon={isAdding ? 'close' : 'add'}
          label={t('selfcarePage.habits.new')}
          aria-expanded={isAdding}
          onPress={() => setAdding(!isAdding)}
        />
      }
    >
      <ProgressBar value={percent} />
      <div ref={list} tabIndex={-1} className="outline-none">
        <HabitForm isOpen={isAdding} onClose={closeForm} />
        <ListState
          query={habits}
          empty={
            <div className="flex flex-col items-center gap-2 py-6 text-center text-on-surface-variant">
              <Icon name="checklist" size={32} />
              <p className="text-sm">{t('selfcarePage.habits.none')}</p>
              <PillButton tone="plain" onClick={() => setAdding(true)}>
                {t('selfcarePage.habits.addFirst')}
              </PillButton>
            </div>
          }
        >
          {(rows) =>
            logs.data || logs.isLoading ? (
              // The rows keep their room while another day loads, so that the page doesn't jump.
              <div className="relative">
                {!logs.data && <Spinner className="absolute inset-x-0 top-4 mx-auto" />}
                <ul className={`space-y-2 ${logs.data ? '' : 'invisible'}`}>
                  {rows.map((habit) => (
                    <HabitRow
                      key={habit.id}
                      habit={habit}
                      date={selectedDate}
                      isDone={ticked.has(habit.id)}
                    />
                  ))}
                </ul>
              </div>
            ) : (
              <QueryFallback query={logs} />
            )
          }
        </ListState>
      </div>
    </Card>
  );
}

/**
 * The id is made before anything is sent and stays with the draft, so another try after a failure
 * sends the same one.
 */
const newHabit = () => ({ id: randomUuid(), title: '' });

/** Keeps what was typed while it is folded. */
function HabitForm({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  // The state sits here and not inside the form element, whose key changes with `isOpen` and
  // mounts it anew each time.
  const { t } = useTranslation();
  const create = useCreateHabit();
  const { run, isRunning } = useRunOnce(reportFailure);
  // `newHabit` is passed and not called, so React runs it for the first render only.
  const [draft, setDraft] = useState(newHabit);
  // "  Read " is saved as "Read". A title of spaces becomes empty and turns the save button off,
  // which also stops the Enter key from submitting.
  const title = draft.title.trim();

  // The draft is replaced only after the request has succeeded. A failure skips the last two
  // steps, so the form stays open with its text, and `useRunOnce` reports the error.
  const save = async () => {
    await create.mutateAsync({ id: draft.id, title });
    setDraft(newHabit());
    onClose();
  };

  return (
    <Collapse isOpen={isOpen}>
      <form
        // A form that is unfolded again before it has gone takes the focus too.
        key={String(isOpen)}
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          void run(save);
        }}
        className="mb-3 space-y-3 rounded-xl bg-surface-container p-3"
      >
        <TextInput
          autoFocus={isOpen}
          label={t('selfcarePage.habits.new')}
          placeholder={t('selfcare.trackingItemPlaceholder')}
          value={draft.title}
          onChange={({ target }) => setDraft({ ...draft, title: target.value })}
        />
        <div className="flex flex-wrap gap-2 *:flex-1">
          <PrimaryButton variant="secondary" onClick={onClose}>
            {t('common.cancel')}
          </PrimaryButton>
          <PrimaryButton type="submit" disabled={!title} loading={isRunning}>
            {t('common.save')}
          </PrimaryButton>
        </div>
      </form>
    </Collapse>
  );
}
