/*
 * Shows the plan of the selected day in a card and offers the actions that suit it. A rest day
 * gets a note on the streak, a finished day a button to mark it again, and another day the choice
 * between starting the workout and marking it as done. Marking runs through `useCompleteDay`
 * inside `useRunOnce`, which also supplies the busy state. The stored session is read here just to
 * show how many sets are ticked.
 */
import { toDayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PillButton } from '@/ui/PillButton';
import { useToday } from '@/ui/useClock';
import { useRunOnce } from '@/ui/useRunOnce';
import { readSession, sessionKey } from '../data/workoutSession';
import { tickedSets, totalSets } from '../rules/workout';
import { type SelectedDay, showSaveFailed, useCompleteDay } from './selectedDay';
import { exerciseCount } from './texts';

/**
 * The card keeps no choice of its own: the day comes from the parent, and opening the details or
 * the workout is left to it.
 */
interface TodayFocusCardProps {
  day: SelectedDay;
  /**
   * Called by the upper part of the card, on rest days as well.
   */
  onOpenDetails: () => void;
  /**
   * Offered on a training day that isn't done yet.
   */
  onStartWorkout: () => void;
}

export function TodayFocusCard({ day, onOpenDetails, onStartWorkout }: TodayFocusCardProps) {
  const { t } = useTranslation();
  const { isRest, exercises } = day.plan;
  // This key serves twice: it is compared with today's key, which ignores the time of day, and it
  // names the stored session.
  const date = toDayKey(day.date);
  const isToday = date === useToday();
  const complete = useCompleteDay(day);
  // `complete` throws if the day could not be kept, and `showSaveFailed` is handed over to tell
  // the user so.
  const { run, isRunning } = useRunOnce(showSaveFailed);
  // Shared by the two buttons that mark the day, so both are busy together and both are blocked
  // for a day in the future.
  const markDone = {
    isBusy: isRunning,
    disabled: day.isFuture,
    // Called without a workout, so `complete` falls back on the session still under way. Handing
    // `complete` itself to `onClick` would pass the click event in as the workout.
    onClick: () => void run(() => complete()),
  };
  // Read anew on each render and not kept in state, so the count below is as fresh as the last
  // render.
  const session = readSession(sessionKey(date), exercises);
  // With 3 of 12 sets ticked the card says 3 and 12. With none ticked, or on a rest day, that line
  // is left out.
  const ticked = tickedSets(session).length;

  // Rest is tested before done, so a rest day that is also done still shows the streak note and no
  // buttons.
  return (
    <section>
      <div className="mb-3 flex flex-wrap items-center justify-between gap-2">
        <h2 className="text-lg font-semibold">
          {t(isToday ? 'fitness.todayFocus' : 'fitness.selectedRoutine')}
        </h2>
        <span className="rounded-full bg-surface-container-high px-3 py-1 text-xs font-medium">
          {isRest ? t('fitness.recovery') : exerciseCount(t, exercises.length)}
        </span>
      </div>
      <div className="control-card overflow-hidden bg-linear-to-br from-primary/15 to-transparent">
        <button
          type="button"
          onClick={onOpenDetails}
          className="relative block w-full rounded-2xl p-5 text-left -outline-offset-2"
        >
          <Icon
            name={isRest ? 'self_improvement' : 'fitness_center'}
            size={96}
            className="absolute top-3 right-3 text-primary opacity-15"
          />
          <span className="block text-sm font-semibold text-primary">
            {t(isRest ? 'fitness.restWord' : 'fitnessPage.training')}
          </span>
          <span className="relative block text-[min(1.5rem,9vw)] leading-snug font-bold">
            {t(isRest ? 'fitness.restDay' : 'fitness.todayTraining')}
          </span>
          <span className="relative block text-on-surface-variant">
            {t(isRest ? 'fitness.activeRecovery' : 'fitness.readyForChallenge')}
          </span>
        </button>
        {ticked > 0 && !isRest && (
          <p className="px-5 pb-3 text-sm font-medium">
            {t('fitnessPage.underWay', { done: ticked, total: totalSets(session.exercises) })}
          </p>
        )}
        <div className="flex flex-wrap items-center gap-2 px-5 pb-5">
          {isRest ? (
            <p className="flex items-center gap-2 text-sm font-medium">
              <Icon name="local_fire_department" size={20} className="text-warning" />
              {t('fitness.streakAuto')}
            </p>
          ) : day.isDone ? (
            <>
              <p className="flex min-h-11 grow items-center justify-center gap-1.5 rounded-full bg-success-container px-4 text-sm font-semibold text-on-success-container">
                <Icon name="check_circle" size={18} />
                {t('fitnessPage.done')}
              </p>
              <PillButton
                tone="outlined"
                icon="edit"
                title={t('fitnessPage.editStatusHint')}
                {...markDone}
              >
                {t('fitnessPage.editStatus')}
              </PillButton>
            </>
          ) : (
            <>
              <PillButton
                tone="filled"
                icon="play_arrow"
                onClick={onStartWorkout}
                className="grow px-3!"
              >
                {t('fitnessPage.start')}
              </PillButton>
              <PillButton tone="outlined" icon="done_all" className="grow px-3!" {...markDone}>
                {t('fitness.completeWorkout')}
              </PillButton>
            </>
          )}
        </div>
      </div>
    </section>
  );
}
