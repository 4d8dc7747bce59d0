/*
 * Edits a list of class slots that the parent owns. A change in a field goes through type, which
 * puts the slot into the list at once; commit then merely ends the edit, and start loads a listed
 * slot back into the fields. Slots have no id, so the edited one is found by object identity: this
 * works as long as the parent hands back the same objects that onChange gave it.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { Pill } from '@/ui/Pill';
import { PillButton } from '@/ui/PillButton';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Select } from '@/ui/Select';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import {
  nextClassDay,
  placeOf,
  type ScheduleSlot,
  sortScheduleByDay,
  WEEKDAYS,
  type Weekday,
  weekdayOfSlot,
} from '../rules/schedule';
import { SlotRow } from './SlotRow';

/**
 * Suggested at first and again after a cancel. After a commit the hours just used stay in the
 * fields instead.
 */
const USUAL_TIMES = { startTime: '08:00', endTime: '10:00' };
/**
 * Milliseconds for which the note about the applied place stays.
 */
const NOTE_MS = 2500;

interface ScheduleEditorProps {
  /** Includes the one that is being typed, since the whole form may be saved without the button here. */
  slots: ScheduleSlot[];
  onChange: (slots: ScheduleSlot[]) => void;
  withoutPlace?: boolean;
}

/** The listed slot that the fields show. */
interface Edit {
  /**
   * The very object that is in slots. Each accepted change replaces it with a new one, so it must
   * be set again together with the list.
   */
  slot: ScheduleSlot;
  /** The slot before its edit; undefined for a new one. */
  before?: ScheduleSlot;
  /** A new slot's day and hours are still the suggested ones. */
  hasOnlyPlace?: boolean;
}

export function ScheduleEditor({ slots, onChange, withoutPlace }: ScheduleEditorProps) {
  const { t } = useTranslation();
  const [entry, set] = useDraft({ day: 1 as Weekday, ...USUAL_TIMES, location: '' });
  // Undefined while the fields hold a suggestion that nobody has touched.
  const [edit, setEdit] = useState<Edit>();
  // False for a new slot that is still being typed: it is listed already, but it has nothing to go
  // back to, so the fields keep their look for adding.
  const isReplacing = Boolean(edit?.before);
  // Takes the focus after a slot is removed, hence the tabIndex of -1 on the element.
  const fields = useRef<HTMLDivElement>(null);
  const [isApplied, setApplied] = useState(false);

  // Pressing the button again while the note shows leaves isApplied true, so the effect does not
  // run again and the first timer still ends the note. The cleanup also stops the timer when the
  // editor goes away.
  useEffect(() => {
    const timer = isApplied ? setTimeout(() => setApplied(false), NOTE_MS) : undefined;
    return () => clearTimeout(timer);
  }, [isApplied]);

  // Since the list is sorted on each change, a slot whose day is changed can move to another row
  // while it is being edited.
  const change = (next: ScheduleSlot[]) => onChange(sortScheduleByDay(next));
  // The whole list when there is no edit, as no slot equals undefined.
  const others = slots.filter((slot) => slot !== edit?.slot);

  // Stores a change of the fields and lists the result as a slot. While a time is blank only the
  // fields change: clearing the start of a listed 08:00 - 10:00 slot leaves it in the list with
  // 08:00 until a new time is typed.
  const type = (changes: Partial<typeof entry>) => {
    set(changes);
    // entry still has the values of the last render here, so the changes are laid over it by hand.
    const { location, ...times } = { ...entry, ...changes };
    if (!times.startTime || !times.endTime) return;
    // Without places the slot gets no location key at all, rather than an empty one.
    const slot = withoutPlace ? times : { ...times, location };
    change([...others, slot]);
    // Stays true as long as nothing but the place has been typed into a new slot. One change of
    // day or hour makes it false for the rest of the edit, and a slot loaded by start never has
    // it.
    const hasOnlyPlace = 'location' in changes && (!edit || edit.hasOnlyPlace);
    // Carries the first state along through all the changes, so that a cancel goes back to it and
    // not to the last keystroke.
    setEdit({ before: edit?.before, slot, hasOnlyPlace });
  };
  // Ends the edit of a slot that type has listed already. If nobody has touched the fields there
  // is no such slot, and type({}) lists the suggestion as it stands. Blank times stop it, which
  // leaves the edit open.
  const commit = () => {
    if (!entry.startTime || !entry.endTime) return;
    if (!edit) type({});
    // Has to follow type, which sets an edit of its own; the later call wins.
    setEdit(undefined);
    // The hours and the place are kept for the next slot, as only the day moves on.
    set({ day: nextClassDay(entry.day) });
  };
  // An edit that was open needs no saving first, because its slot is in the list as last typed.
  const start = (slot: ScheduleSlot) => {
    const { startTime, endTime } = slot;
    set({ day: weekdayOfSlot(slot), startTime, endTime, location: placeOf(slot) });
    setEdit({ slot, before: slot });
  };
  // Puts back the slot as it was before the edit, or drops a new one from the list. The typed
  // place stays in the fields.
  const cancel = () => {
    change(edit?.before ? [...others, edit.before] : others);
    set({ day: nextClassDay(entry.day), ...USUAL_TIMES });
    setEdit(undefined);
  };
  // Removes by identity, so of two slots with the same day and hours just the pressed one goes. If
  // it was the edited one the edit ends too, and the next change in the fields starts a new slot.
  const remove = (gone: ScheduleSlot) => {
    change(slots.filter((slot) => slot !== gone));
    if (gone === edit?.slot) setEdit(undefined);
    // The button would go, or remove the next slot.
    fields.current?.focus({ preventScroll: true });
  };
  // Gives the typed place to the listed slots. An edit in which a day or an hour counts is kept
  // and gets the place as well; a new slot that has nothing but the place is taken out again.
  const applyPlace = () => {
    const place = (slot: ScheduleSlot) => ({ ...slot, location: entry.location.trim() });
    if (edit && !edit.hasOnlyPlace) {
      // This one copy goes into both the list and the edit, or the row would no longer be
      // recognised as the edited one.
      const slot = place(edit.slot);
      change([...others.map(place), slot]);
      // The earlier state gets the place too, so a later cancel takes back the day and the hours
      // but not the place.
      setEdit({ slot, before: edit.before && place(edit.before) });
    } else {
      // The place was typed for the other slots.
      change(others.map(place));
      // With two listed days, typing a place has listed a third slot at the suggested time. It is
      // not among the others, so two slots with the new place remain.
      setEdit(undefined);
    }
    setApplied(true);
  };
  // Enter would otherwise save the whole form.
  const commitOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    commit();
  };

  return (
    <>
      <ul className="flex flex-col gap-2 empty:hidden">
        {slots.map((slot, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: slots have no id, and their rows no state
          <SlotRow key={at} slot={slot}>
            {slot === edit?.slot && (
              <Pill color="bg-primary/10 text-primary">{t('academic.editingSchedule')}</Pill>
            )}
            <IconButton
              size={20}
              icon={slot === edit?.slot ? 'close' : 'edit'}
              label={t(slot === edit?.slot ? 'common.cancel' : 'common.edit')}
              onPress={() => (slot === edit?.slot ? cancel() : start(slot))}
            />
            <IconButton
              size={20}
              icon="delete"
              variant="danger"
              label={t('common.delete')}
              onPress={() => remove(slot)}
              onClickCapture={ignoreSecondPress}
            />
          </SlotRow>
        ))}
      </ul>
      <div
        ref={fields}
        tabIndex={-1}
        className={`flex flex-col gap-3 rounded-2xl outline-none ${isReplacing ? 'border border-primary bg-primary/5 p-3' : ''}`}
      >
        {isReplacing && (
          <p className="text-sm font-semibold text-primary">
            {t('academic.editingScheduleBanner')}
          </p>
        )}
        <Select
          label={t('academic.dayLabel')}
          value={entry.day}
          onChange={(day) => type({ day })}
          options={WEEKDAYS.map((day) => ({ value: day, label: t(`academic.days.${day}`) }))}
        />
        <div className="grid grid-cols-[repeat(auto-fit,minmax(min(9rem,100%),1fr))] gap-3">
          <TextInput
            type="time"
            label={t('academic.startLabel')}
            value={entry.startTime}
            onChange={({ target }) => type({ startTime: target.value })}
            onKeyDown={commitOnEnter}
          />
          <TextInput
            type="time"
            label={t('academic.endLabel')}
            value={entry.endTime}
            onChange={({ target }) => type({ endTime: target.value })}
            onKeyDown={commitOnEnter}
          />
        </div>
        {!withoutPlace && (
          <TextInput
            label={t('academic.locationLabel')}
            placeholder={t('academic.locationPlaceholder')}
            value={entry.location}
            onChange={({ target }) => type({ location: target.value })}
            onKeyDown={commitOnEnter}
          />
        )}
        <div className="flex flex-wrap gap-3 *:flex-1 *:px-3">
          {isReplacing && (
            <PrimaryButton variant="secondary" onClick={cancel}>
              {t('common.cancel')}
            </PrimaryButton>
          )}
          <PrimaryButton
            variant={isReplacing ? 'primary' : 'secondary'}
            icon={isReplacing ? 'check' : 'add'}
            onClick={commit}
          >
            {t(isReplacing ? 'common.save' : 'academicPage.subject.addSlot')}
          </PrimaryButton>
        </div>
      </div>
      {entry.location.trim() && others.length > 0 && (
        <div className="flex flex-wrap items-center gap-x-2">
          <PillButton tone="plain" icon="done_all" onClick={applyPlace}>
            {t('academic.applyLocationToAll')}
          </PillButton>
          <span role="status" className="text-sm text-success">
            {isApplied && t('academic.locationAppliedToAll')}
          </span>
        </div>
      )}
    </>
  );
}
