/*
 * Edits one day of the weekly routine in a sheet. The day is copied into a draft when the sheet
 * opens; the switch, the list, the library and the copy menu change only that draft. Saving sends
 * the draft together with the day as it was at the start, and closes the sheet when that succeeds.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { PillButton } from '@/ui/PillButton';
import { SaveButton } from '@/ui/SaveButton';
import { Select } from '@/ui/Select';
import { SettingsCard } from '@/ui/SettingsCard';
import { SettingsSwitch } from '@/ui/SettingsSwitch';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useSaveDayRoutine } from '../data/routine';
import { ExerciseLibraryModal } from '../exercises/ExerciseLibraryModal';
import { Note } from '../page/parts';
import { dayName } from '../page/texts';
import { newEntry, toggleExercise } from '../rules/editing';
import { MONDAY_FIRST, WEEKDAYS, type Weekday, type WeeklyRoutine } from '../rules/week';
import { DayEntries } from './DayEntries';

const USUAL_REPS = 12;

interface DayRoutineEditorModalProps extends SheetProps {
  week: WeeklyRoutine;
  weekday: Weekday;
}

export function DayRoutineEditorModal({
  week,
  weekday: given,
  onClose,
}: DayRoutineEditorModalProps) {
  const { t } = useTranslation();
  // The page's day changes at midnight, and the draft must stay with its own.
  const [weekday] = useState(given);
  // Frozen on opening, although `week` may be refreshed meanwhile. It is both the start of the
  // draft and the `seen` that goes along with the save, so it has to remain the day that the user
  // really began from.
  const [seen] = useState(week[weekday]);
  const saveDay = useSaveDayRoutine();
  const [{ isRest, exercises }, set] = useDraft(seen);
  const [typed, setTyped] = useState('');
  // The heading takes the focus when an entry disappears along with its focused button. Its
  // `tabIndex` of -1 allows that without making it a tab stop.
  const heading = useFocusAfterRemoval<HTMLHeadingElement>(exercises.length, typed.length);
  const [isLibraryOpen, setLibraryOpen] = useState(false);
  const [hasFailed, setFailed] = useState(false);

  const name = typed.trim();
  // A blank name returns the list as it is. The time in the id tells apart typed entries that have
  // no catalog id.
  const withTyped = () =>
    name ? [...exercises, newEntry({ id: `manual_${Date.now()}`, name }, USUAL_REPS)] : exercises;
  // Enter calls this without checking the name: with only spaces typed, the list stays the same
  // and the field is cleared.
  const addTyped = () => {
    set({ exercises: withTyped() });
    setTyped('');
  };
  const save = async () => {
    // Clears the message of an earlier attempt. A rejected save isn't caught here but passes to
    // `SaveButton`, whose `onError` sets the flag again.
    setFailed(false);
    // The index must come from `WEEKDAYS`, not `MONDAY_FIRST`, since `useSaveDayRoutine` looks the
    // day up there. Entries copied from another day still carry that day's ids, so the id is left
    // out, and `position` is renumbered from 0 in the order shown.
    await saveDay.mutateAsync({
      dayOfWeek: WEEKDAYS.indexOf(weekday),
      isRest,
      // A name that was typed but not yet added is meant too.
      exercises: withTyped().map(({ id: _id, ...entry }, position) => ({ ...entry, position })),
      seen,
    });
    // Reached once the change is sent or waits in the queue on the device, so being offline
    // doesn't keep the sheet open.
    onClose();
  };

  // Switching to a rest day hides the exercises but leaves them in the draft, so switching back
  // shows them again. Saving is possible for a rest day, a listed exercise or a typed name.
  return (
    <Sheet title={t('fitness.editDay')} subtitle={dayName(t, weekday)} onClose={onClose}>
      <Select
        ariaLabel={t('fitness.copyRoutineFrom')}
        placeholder={t('fitness.copyRoutineFrom')}
        value={null}
        onChange={(other: Weekday) => set(week[other])}
        options={MONDAY_FIRST.filter((other) => other !== weekday).map((value) => ({
          value,
          label: dayName(t, value),
        }))}
      />
      <SettingsCard>
        <SettingsSwitch
          title={t('fitness.restDay')}
          description={t('fitness.restDayDesc')}
          checked={isRest}
          onChange={set('isRest')}
        />
      </SettingsCard>
      {!isRest && (
        <>
          <h3 ref={heading} tabIndex={-1} className="font-semibold outline-none">
            {t('fitness.exercisesTitle')} ({exercises.length})
          </h3>
          <PillButton icon="add_circle" onClick={() => setLibraryOpen(true)}>
            {t('fitness.addExerciseFromLibrary')}
          </PillButton>
          <div className="flex items-center gap-2">
            <TextInput
              aria-label={t('fitness.placeholderExercise')}
              placeholder={t('fitness.exercisePlaceholder')}
              maxLength={200}
              value={typed}
              onChange={({ target }) => setTyped(target.value)}
              onKeyDown={(event) => {
                if (event.key !== 'Enter') return;
                event.preventDefault();
                addTyped();
              }}
            />
            {name && <PillButton onClick={addTyped}>{t('common.add')}</PillButton>}
          </div>
          {exercises.length > 0 ? (
            <DayEntries entries={exercises} onChange={set('exercises')} />
          ) : (
            <Note icon="format_list_bulleted">
              {t('fitness.noExercisesInRoutine')}
              <PillButton tone="plain" onClick={() => setLibraryOpen(true)}>
                {t('fitness.openExerciseLibrary')}
              </PillButton>
            </Note>
          )}
        </>
      )}
      <SaveButton
        icon="check_circle"
        disabled={!isRest && exercises.length === 0 && !name}
        error={hasFailed ? t('fitness.saveError') : undefined}
        onError={() => setFailed(true)}
        onPress={save}
      />
      {isLibraryOpen && (
        <ExerciseLibraryModal
          selectedExercises={exercises.map((entry) => entry.exerciseId)}
          onSelect={(exercise) =>
            set({ exercises: toggleExercise(exercises, exercise, USUAL_REPS) })
          }
          onClose={() => setLibraryOpen(false)}
        />
      )}
    </Sheet>
  );
}
