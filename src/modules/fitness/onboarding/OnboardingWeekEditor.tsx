/*
 * Edits a training week one day at a time: the day strip chooses the weekday, and that day's
 * exercises can then be added, dosed, moved or removed, or the day set to rest. The parent owns
 * the week. Each edit builds a new week from the week prop and hands it to onChange, and the
 * screen follows when the new prop arrives. The state kept here is only about the view: the chosen
 * weekday, whether the picker is open, and the exercise shown in detail.
 */
import { useState } from 'react';
import { showToast } from '@/core/notices';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { Menu } from '@/ui/Menu';
import { PillButton } from '@/ui/PillButton';
import { Toggle } from '@/ui/Toggle';
import { useExerciseCatalog } from '../data/catalog';
import { Doses, Stepper } from '../editors/Doses';
import { ExerciseDetailModal } from '../exercises/ExerciseDetailModal';
import { ExerciseListItem } from '../exercises/ExerciseListItem';
import { dayName } from '../page/texts';
import { dayWith, moveToDay, toggleExercise, withKeys } from '../rules/editing';
import { type Exercise, findExercise } from '../rules/exercise';
import {
  MONDAY_FIRST,
  type RoutineExercise,
  type Weekday,
  type WeeklyRoutine,
} from '../rules/week';
import { DayStrip } from './DayStrip';
import { OnboardingExercisePickerModal } from './OnboardingExercisePickerModal';

/**
 * Handed to toggleExercise with each exercise picked, as the picker reports an exercise without
 * saying how many repetitions to plan.
 */
const USUAL_REPS = 10;

interface OnboardingWeekEditorProps {
  week: WeeklyRoutine;
  /**
   * Receives the whole week, including the days that weren't touched.
   */
  onChange: (week: WeeklyRoutine) => void;
}

/**
 * The picker and the detail sheet are rendered outside the choice between rest and training, so
 * they don't depend on which of the two is on screen. The picker gets the current exercises at
 * each render and so shows a pick as soon as the parent has stored it.
 */
export function OnboardingWeekEditor({ week, onChange }: OnboardingWeekEditorProps) {
  const { t } = useTranslation();
  const catalog = useExerciseCatalog().exercises;
  // Starts on Monday whatever today is. Choosing another day is no edit, so it doesn't call
  // onChange.
  const [weekday, setWeekday] = useState<Weekday>('monday');
  const [isPicking, setPicking] = useState(false);
  const [shown, setShown] = useState<Exercise>();
  // The handlers below work on the week of this render. Each must make its whole change in one
  // onChange call: a second call from the same render would start from the old week and drop the
  // first change.
  const { isRest, exercises } = week[weekday];

  // Replaces the selected weekday and keeps the other days as they are. The rest toggle doesn't
  // come through here: it sets isRest itself and passes the same exercises on, so a day switched
  // to rest and back to training still has its list.
  const setExercises = (list: RoutineExercise[]) => onChange({ ...week, [weekday]: dayWith(list) });
  /** For one entry, or without an index for the whole day. */
  const moves = (index?: number) =>
    MONDAY_FIRST.map((other) => ({
      label: dayName(t, other),
      disabled: other === weekday,
      // The selected weekday stays the same after a move, so the editor goes on showing the day
      // the exercise left, and the message names the day it went to. The index is compared with
      // undefined because 0 is a real position: moves(0) moves the first entry, moves() the whole
      // day.
      onPress() {
        onChange(moveToDay(week, weekday, other, index));
        showToast({
          message: t(
            index === undefined ? 'fitnessOnboarding.movedAll' : 'fitnessOnboarding.moved',
            { day: dayName(t, other) },
          ),
          icon: 'swap_horiz',
        });
      },
    }));

  return (
    <section className="space-y-3">
      <DayStrip week={week} selected={weekday} onSelect={setWeekday} />
      <div className="flex min-h-11 flex-wrap items-center gap-2">
        <h3 className="text-lg font-semibold">{dayName(t, weekday)}</h3>
        {exercises.length > 0 && (
          <Menu withText icon="swap_horiz" label={t('fitnessOnboarding.moveDay')} items={moves()} />
        )}
        <div className="ml-auto flex items-center gap-2">
          <span className="text-sm text-on-surface-variant">
            {t(isRest ? 'fitnessOnboarding.rest' : 'fitnessOnboarding.training')}
          </span>
          <Toggle
            ariaLabel={t('fitnessOnboarding.training')}
            checked={!isRest}
            onChange={(trains) => onChange({ ...week, [weekday]: { isRest: !trains, exercises } })}
          />
        </div>
      </div>
      {isRest ? (
        <EmptyState
          icon="coffee"
          title={t('fitness.restDay')}
          description={t('fitnessOnboarding.restEmpty')}
        />
      ) : (
        <>
          <ul className="space-y-2">
            {withKeys(exercises).map(({ key, entry }, index) => {
              // The same lookup serves the row and the detail sheet that opens when the row is
              // pressed.
              const exercise = findExercise(catalog, entry);
              // Both edits by index copy the array and leave the prop untouched. For [a, b, c] and
              // index 1, with() gives [a, changed, c], and toSpliced(1, 1) in the delete button
              // gives [a, c].
              const change = (changed: RoutineExercise) =>
                setExercises(exercises.with(index, changed));
              // Doses and the rest stepper share the change function, which expects a complete
              // entry. The stepper therefore spreads the entry and overrides restSeconds alone, in
              // steps of 10 and not below 0.
              return (
                <ExerciseListItem
                  key={key}
                  exercise={exercise}
                  details={
                    <span className="text-primary">{t('fitnessOnboarding.viewDetails')}</span>
                  }
                  onPress={() => setShown(exercise)}
                  actions={
                    <>
                      <Menu
                        withText
                        icon="swap_horiz"
                        label={t('fitnessOnboarding.moveTo')}
                        items={moves(index)}
                      />
                      <IconButton
                        icon="delete"
                        variant="danger"
                        label={t('common.delete')}
                        onPress={() => setExercises(exercises.toSpliced(index, 1))}
                        onClickCapture={ignoreSecondPress}
                      />
                    </>
                  }
                >
                  <Doses entry={entry} onChange={change}>
                    <Stepper
                      label={t('fitness.restWord')}
                      min={0}
                      step={10}
                      unit="s"
                      value={entry.restSeconds}
                      onChange={(restSeconds) => change({ ...entry, restSeconds })}
                    />
                  </Doses>
                </ExerciseListItem>
              );
            })}
          </ul>
          <PillButton icon="add" onClick={() => setPicking(true)} className="w-full">
            {t('fitnessOnboarding.addExercise')}
          </PillButton>
        </>
      )}
      {isPicking && (
        <OnboardingExercisePickerModal
          dayKey={weekday}
          selectedExercises={exercises}
          onExerciseSelect={(exercise) =>
            setExercises(toggleExercise(exercises, exercise, USUAL_REPS))
          }
          onClose={() => setPicking(false)}
        />
      )}
      {shown && <ExerciseDetailModal exercise={shown} onClose={() => setShown(undefined)} />}
    </section>
  );
}
