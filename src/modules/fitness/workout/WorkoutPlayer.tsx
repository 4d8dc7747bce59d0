/*
 * Leads through a workout one exercise at a time and hands over the result. `useWorkoutSession`
 * holds the sets, the place in the list and the elapsed time, and both `SetTable` and the buttons
 * write to it through `change`. Rest timer, confirmation and the saving state live here. Finishing
 * first passes the summary to `onCompleteWorkout` and deletes the session on the device only when
 * that has succeeded.
 */
import { useEffect, useState } from 'react';
import type { DayKey } from '@/core/dates';
import { formatCountdown } from '@/core/formats';
import { prepareSound, wakeSound } from '@/core/platform/sound';
import { usePreferencesStore } from '@/core/preferences';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { ProgressBar } from '@/ui/Progress';
import { paused } from '@/ui/paused';
import { useNow } from '@/ui/useClock';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useRunOnce } from '@/ui/useRunOnce';
import { useFinishedWorkouts } from '../data/days';
import { showSaveFailed } from '../page/selectedDay';
import type { RoutineExercise } from '../rules/week';
import { logsOf, tickedSets, totalSets, type WorkoutSummary } from '../rules/workout';
import { ExerciseCard } from './ExerciseCard';
import { RestTimer } from './RestTimer';
import { SetTable } from './SetTable';
import { useWorkoutSession } from './useWorkoutSession';

interface WorkoutPlayerProps {
  date: DayKey;
  /**
   * Needs at least one exercise.
   */
  plan: RoutineExercise[];
  /** When it throws, the workout goes on. */
  onCompleteWorkout: (summary: WorkoutSummary) => Promise<void>;
  /**
   * Leaves the workout without ending it, so the stored session can be taken up again. It is also
   * called when another tab has ended the session.
   */
  onClose: () => void;
}

export function WorkoutPlayer({ date, plan, onCompleteWorkout, onClose }: WorkoutPlayerProps) {
  const { t } = useTranslation();
  const preferences = usePreferencesStore((store) => store.preferences);
  // `elapsed` is a function rather than a number, so that it gives the time of the call: the clock
  // reads it every second, `finish` once.
  const { session, elapsed, change, end } = useWorkoutSession(date, plan, onClose);
  // Workouts already finished on this date. The notice above the exercise depends on them.
  const earlier = useFinishedWorkouts(date);
  // Empty while loading and after an error, even if older data is there. The warning about
  // replacing shows exactly when this list has entries, so nothing is replaced that the user
  // wasn't told about.
  const replaces = (!earlier.isError && earlier.data) || [];
  // Undefined means that no rest is running. `RestTimer` gets the setter as its `onChange`, so
  // calling it without a time removes the timer.
  const [restEndsAt, setRestEndsAt] = useState<number>();
  // Skipping or the end of the rest removes the timer along with a button that may have the focus.
  // When the count falls from 1 to 0, the focus can go to the paragraph with the exercise's
  // number, which is focusable for this reason.
  const place = useFocusAfterRemoval<HTMLParagraphElement>(restEndsAt === undefined ? 0 : 1);
  const [isConfirming, setConfirming] = useState(false);
  // Stops a second tap from saving the workout twice, and takes `showSaveFailed` for a save that
  // throws.
  const { run, isRunning } = useRunOnce(showSaveFailed);
  useEffect(wakeSound, []);

  const { exercises } = session;
  // A stored place may not fit the list: with 3 exercises, an index of 5 starts again at the
  // first.
  const index = exercises[session.currentExIndex] ? session.currentExIndex : 0;
  const entry = exercises[index] as RoutineExercise;
  // Ticks over all exercises, not just the one on screen, as `total` also counts the whole
  // workout.
  const done = tickedSets(session).length;
  const total = totalSets(exercises);
  // A rest of 0 counts as not set, because of `||`. With 0 in the routine and 45 in the
  // preferences it is 45; with neither it is 60.
  const restSeconds = entry.restSeconds || preferences.fitness_rest_timer || 60;

  // Starts a rest, or starts it over if one is running. The button calls it, and so does a tick
  // unless `fitness_auto_timer` is false; an unset preference counts as on.
  const rest = () => {
    // Has to happen in the tap itself: browsers let a page play sound only after a user's gesture,
    // and the chime comes later without one.
    prepareSound();
    setRestEndsAt(Date.now() + restSeconds * 1000);
  };
  // Reached directly when every set is ticked, otherwise from the confirmation.
  const finish = () =>
    void run(async () => {
      setConfirming(false);
      // Ends the rest, so that no chime sounds while the workout is being saved.
      setRestEndsAt(undefined);
      // The order matters. If this throws, `end` is not reached and the session stays on the
      // device with all its sets.
      await onCompleteWorkout({
        elapsedSeconds: elapsed(),
        completedSetsCount: done,
        totalSetsCount: total,
        completedSetsData: logsOf(session, new Date()),
        replaces,
      });
      end();
    });
  // With 8 of 10 sets ticked it asks first, and the message counts the 2 that are open. With all
  // ticked there is nothing to ask.
  const askToFinish = () => (done < total ? setConfirming(true) : finish());

  // The exercise area is keyed by index, so a change of exercise builds it anew, scrolled to the
  // top. It is inert during the save, because a set changed then would be missing from the summary
  // already sent.
  return (
    <div className="mx-auto flex h-full max-w-xl flex-col overflow-y-auto">
      <header className="px-4 pt-2">
        <div className="mb-2 flex flex-wrap items-center gap-x-2">
          <IconButton icon="close" label={t('common.close')} onPress={onClose} className="-ml-2" />
          <div className="mr-auto">
            <p className="text-xs text-on-surface-variant">{t('fitnessPage.workout.active')}</p>
            <Elapsed read={elapsed} />
          </div>
          <PillButton icon="check" isBusy={isRunning} onClick={askToFinish}>
            {t('fitness.finishWorkout')}
          </PillButton>
        </div>
        <div className="flex items-center gap-3">
          <ProgressBar value={done} max={total} className="flex-1 text-primary" />
          <p className="shrink-0 text-sm font-medium tabular-nums">
            {t('fitnessPage.workout.setsDone', { done, total })}
          </p>
        </div>
      </header>
      <div
        key={index}
        inert={isRunning}
        className="min-h-48 flex-1 basis-0 animate-fade-in space-y-4 overflow-y-auto p-4"
      >
        {(earlier.isError || replaces.length > 0) && (
          <p className="flex items-center gap-2 rounded-xl bg-surface-container px-3 py-2 text-sm">
            <Icon
              name={earlier.isError ? 'info' : 'warning'}
              size={20}
              className={earlier.isError ? '' : 'text-warning'}
            />
            {t(`fitnessPage.workout.${earlier.isError ? 'maybeOthers' : 'replaces'}`)}
          </p>
        )}
        <ExerciseCard
          entry={entry}
          position={{ n: index + 1, total: exercises.length }}
          restSeconds={restSeconds}
          onRest={rest}
        />
        <SetTable
          entry={entry}
          exerciseIndex={index}
          session={session}
          onChange={change}
          onSetDone={() => preferences.fitness_auto_timer !== false && rest()}
        />
      </div>
      {/* The rest timer is down here: within the thumb's reach, and the sets don't move when it appears. */}
      <footer className="border-t border-outline-variant/60 p-4 pt-3">
        {restEndsAt !== undefined && <RestTimer endsAt={restEndsAt} onChange={setRestEndsAt} />}
        <div className="flex flex-wrap items-center gap-3 *:[button]:flex-1 *:[button]:basis-24">
          <PrimaryButton
            variant="secondary"
            onClick={() => change({ currentExIndex: index - 1 })}
            {...paused(index === 0)}
            className="px-2"
          >
            {t('common.prev')}
          </PrimaryButton>
          <p
            ref={place}
            tabIndex={-1}
            className="shrink-0 text-sm text-on-surface-variant tabular-nums outline-none"
          >
            {index + 1} / {exercises.length}
          </p>
          {index < exercises.length - 1 ? (
            <PrimaryButton onClick={() => change({ currentExIndex: index + 1 })} className="px-2">
              {t('common.next')}
            </PrimaryButton>
          ) : (
            <PrimaryButton
              icon="check_circle"
              loading={isRunning}
              onClick={askToFinish}
              className="px-2"
            >
              {t('fitness.finishWorkout')}
            </PrimaryButton>
          )}
        </div>
      </footer>
      <ConfirmationModal
        isOpen={isConfirming}
        isDestructive={false}
        icon="warning"
        title={t('fitness.finishWorkoutConfirmTitle')}
        message={t('fitness.unfinishedSetsDesc', { count: total - done })}
        confirmText={t('fitness.finishWorkout')}
        onConfirm={finish}
        onClose={() => setConfirming(false)}
      />
    </div>
  );
}

/**
 * A component of its own, so that the tick of the clock renders only this line and not the whole
 * player every second.
 */
function Elapsed({ read }: { read: () => number }) {
  const { t } = useTranslation();
  // Only causes the rerender; the time shown comes from `read`.
  useNow(1000);
  return (
    <p
      role="timer"
      aria-label={t('fitnessPage.workout.totalTime')}
      className="flex items-center gap-1 text-lg leading-tight font-bold tabular-nums"
    >
      <Icon name="timer" size={18} className="text-primary" />
      {formatCountdown(read())}
    </p>
  );
}
