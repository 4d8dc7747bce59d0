/*
 * Shows a day's workout from start to summary in one full-screen dialog. `WorkoutPlayer` runs
 * until the finished workout has been saved through `useCompleteDay`, and then its summary takes
 * the player's place. A day of rest, or one without exercises, gets a short notice in a sheet
 * instead.
 */
import { useState } from 'react';
import { toDayKey } from '@/core/dates';
import { formatCountdown } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { SlideCard } from '@/ui/Slides';
import { Figure, Note } from '../page/parts';
import { type SelectedDay, useCompleteDay } from '../page/selectedDay';
import type { WorkoutSummary } from '../rules/workout';
import { WorkoutPlayer } from './WorkoutPlayer';

export function ActiveWorkoutSession({ day: given, onClose }: SheetProps & { day: SelectedDay }) {
  const { t } = useTranslation();
  // Sets are known by their place, so a refetch must not change the list under a running workout.
  const [day] = useState(given);
  // Empty while the workout runs, and set only after `complete` has resolved. If that rejects, the
  // error goes back to the player, which stays on screen with its sets.
  const [summary, setSummary] = useState<WorkoutSummary>();
  const complete = useCompleteDay(day);

  // Comes after the hooks, which have to run on every render. The player reads the exercise at its
  // index without a check, so an empty plan must not get past here.
  if (day.plan.isRest || day.plan.exercises.length === 0) {
    return (
      <Sheet title={t('fitnessPage.workout.emptyTitle')} onClose={onClose}>
        <Note icon="info">{t('fitnessPage.workout.emptyDesc')}</Note>
        <PrimaryButton onClick={onClose}>{t('common.understood')}</PrimaryButton>
      </Sheet>
    );
  }
  // The frame is the same for player and summary, so the change from one to the other doesn't
  // close and reopen the dialog.
  return (
    <DialogFrame placement="full" label={t('fitnessPage.workout.active')} onClose={onClose}>
      {summary ? (
        <div className="mx-auto flex min-h-full max-w-md animate-rise-in flex-col justify-center gap-6 p-5">
          <SlideCard
            slide={{
              icon: 'workspace_premium',
              title: t('fitnessPage.workout.finished'),
              description: t('fitnessPage.workout.finishedDesc'),
            }}
          />
          <div className="grid grid-cols-[repeat(auto-fit,minmax(8rem,1fr))] gap-3">
            <Figure
              label={t('fitnessPage.workout.totalTime')}
              value={formatCountdown(summary.elapsedSeconds)}
            />
            <Figure
              label={t('fitnessPage.workout.completedSets')}
              value={`${summary.completedSetsCount} / ${summary.totalSetsCount}`}
            />
          </div>
          <PrimaryButton autoFocus onClick={onClose}>
            {t('fitnessPage.workout.back')}
          </PrimaryButton>
        </div>
      ) : (
        <WorkoutPlayer
          date={toDayKey(day.date)}
          plan={day.plan.exercises}
          onCompleteWorkout={(workout) => complete(workout).then(() => setSummary(workout))}
          onClose={onClose}
        />
      )}
    </DialogFrame>
  );
}
