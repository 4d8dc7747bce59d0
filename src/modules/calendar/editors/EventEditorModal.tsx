/*
 * Creates and edits calendar entries, which are either events or logs of a habit, in one form. The
 * draft holds both kinds of fields, and mapping functions turn it into the columns of the kind
 * being saved. A log is first checked for a note it would replace, which may open a dialog and
 * stop the save until the user agrees. A recurring event is saved in one of two ways: as a
 * separate event in place of one occurrence, or as a change to the whole series. After a write the
 * sheet shows a toast and closes.
 */
import { useState } from 'react';
import { type DayKey, toDayKey } from '@/core/dates';
import { randomUuid } from '@/core/ids';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { OptionPicker } from '@/ui/OptionPicker';
import { ReplaceDialog } from '@/ui/ReplaceDialog';
import { SaveButton } from '@/ui/SaveButton';
import { Select } from '@/ui/Select';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { useSheet } from '@/ui/useSheet';
import { useCreateEvent, useUpdateEvent } from '../data/events';
import { useFindReplacedNote, useUpdateTrackingLog, useUpsertTrackingLog } from '../data/habitLogs';
import { randomEventColor } from '../rules/colors';
import { type Calendar, type CalendarEntry, type EventRow, isHabit } from '../rules/entry';
import {
  type EventFormData,
  endsBeforeStart,
  eventColumns,
  formOf,
  isDayOrEmpty,
  logColumns,
  newForm,
  seriesForm,
} from '../rules/eventForm';
import { movedAlong } from '../rules/ownEntries';
import { ColorAndReminder, RecurrenceFields, WhenFields } from './EventFields';
import { TimeZoneField } from './TimeZoneField';

/**
 * Without `entry` the form creates one.
 */
interface EventEditorModalProps extends SheetProps<CalendarEntry, 'entry'> {
  calendars: Calendar[];
  /** The day of a new entry. */
  day: DayKey;
}

/** Edits an event or a habit's log; for a new entry the chosen calendar decides which. */
export function EventEditorModal(props: EventEditorModalProps) {
  const { t } = useTranslation();
  // A new entry starts in the first calendar of events, and in a habit only if there is nothing
  // else. With no calendars at all the form isn't mounted, so it can count on a first id.
  const first = props.calendars.find((calendar) => !isHabit(calendar)) ?? props.calendars[0];
  if (first) return <EventForm {...props} firstId={first.id} />;
  return (
    <Sheet title={t('addEventModal.title')} onClose={props.onClose}>
      <EmptyState
        icon="calendar_add_on"
        title={t('addEventModal.noCalendars')}
        description={t('addEventModal.noCalendarsDesc')}
        retryText={t('addEventModal.understood')}
        onRetry={props.onClose}
      />
    </Sheet>
  );
}

function EventForm({
  entry,
  calendars,
  day,
  firstId,
  onClose,
}: EventEditorModalProps & { firstId: string }) {
  const { t } = useTranslation();
  const [draft, set, changes] = useDraft(() => (entry ? formOf(entry) : newForm(firstId, day)));
  // Settled once per opening. A random colour drawn on each render would change between saves, and
  // the id stays the same if a save is tried again.
  const [{ newId, color }] = useState(() => ({
    newId: randomUuid(),
    color: randomEventColor(),
  }));
  const createEvent = useCreateEvent();
  const updateEvent = useUpdateEvent();
  const upsertLog = useUpsertTrackingLog();
  const updateLog = useUpdateTrackingLog();
  const findReplacedNote = useFindReplacedNote();
  const [replacedNote, ask, closeQuestion] = useSheet<string>();
  const [scope, setScope] = useState<'single' | 'all'>('single');

  // Undefined when the draft names a calendar that isn't in the list; saving is then disabled.
  const calendar = calendars.find(({ id }) => id === draft.calendar_id);
  // A stored entry keeps its kind whatever calendar is chosen. Only a new one switches between the
  // log and event fields with the calendar.
  const isLog = entry ? Boolean(entry.isTracking) : Boolean(calendar && isHabit(calendar));
  // A stored event can't become a log, nor a log an event.
  const offered = calendars.filter(
    (one) => !entry || one.id === entry.calendar_id || isHabit(one) === isLog,
  );
  const today = toDayKey(new Date());
  const series = entry?.is_recurring ? (entry.row as EventRow) : undefined;
  // Only a series has a scope. One occurrence edited alone becomes a plain event, so its
  // recurrence fields are hidden and not checked.
  const isAlone = Boolean(series) && scope === 'single';
  const repeats = !isLog && !isAlone && draft.isRecurring;
  // Only dates that will be used are checked: a log has no end date, and an end of recurrence
  // counts only while the event repeats. Unused ones become false and pass, as do empty ones.
  const days = [draft.date, !isLog && draft.end_date, repeats && draft.recurringUntil];
  const isValid = days.every((one) => !one || isDayOrEmpty(one));
  const toSeries = (form: EventFormData) =>
    entry && series ? seriesForm({ ...form, date: form.date || today }, entry) : form;
  // An invalid date never reaches the conversion to the series; today stands in for it.
  const firstDay = (isValid && toSeries(draft).date) || today;
  // The stored end of a series moves along with it, unless it gets another frequency.
  const { recurringUntil, recurringFrequency } = changes();
  // An untouched end of a series is left undefined here, so moving the series past its old end
  // isn't reported as an error. A newly typed end is compared, and so is the draft's end once the
  // frequency changes.
  const until = series && !recurringFrequency ? recurringUntil : draft.recurringUntil;
  const error =
    (!isValid && t('calendarPage.invalidDate')) ||
    (repeats && endsBeforeStart(firstDay, until) && t('calendarPage.endsBeforeStart'));

  // Picks one of four writes: a new log or event, an edited log, a separate event for one
  // occurrence, or an update of the stored event. Returns nothing when a single occurrence is
  // unchanged, and the caller then finishes as usual.
  const saveCalendarEntry = () => {
    const toLog = (form: EventFormData) => logColumns(form, today);
    const toEvent = (form: EventFormData) =>
      eventColumns(form, { title: t('addEventModal.title'), color, date: today });
    if (!entry) {
      // An empty note is passed as undefined, so marking a day that already has a log doesn't
      // erase its note.
      const log = toLog(draft);
      return isLog
        ? upsertLog.mutateAsync({ ...log, notes: log.notes || undefined })
        : createEvent.mutateAsync({ ...toEvent(draft), id: newId });
    }
    // An occurrence has its own id, so the original one is used where there is one. The row as
    // opened goes along as `seen`.
    const version = { id: entry.original_id ?? entry.id, seen: entry.row };
    if (isLog) return updateLog.mutateAsync({ ...changes(toLog), ...version });
    if (series && isAlone) {
      const toOwn = (form: EventFormData) => toEvent({ ...form, isRecurring: false });
      // Compared as a non-repeating event, so the switch from recurring to single isn't itself a
      // change. Without this check, opening and saving an occurrence would detach it from its
      // series.
      const changed = changes(toOwn);
      if (Object.keys(changed).length === 0) return;
      // The series stays as it is. The new event names the series and the day it stands in for,
      // and copies the icon, which the form doesn't offer.
      return createEvent.mutateAsync({
        ...toOwn(draft),
        // The form shows the calendar's colour where the series has none.
        color: changed.color ?? series.color,
        icon: series.icon,
        id: newId,
        instead_of: { series: series.id, day: entry.occurrenceDay },
      });
    }
    // The form shows the opened occurrence, so its dates are converted to those of the series
    // before they are compared or stored.
    const toStored = (form: EventFormData) => toEvent(toSeries(form));
    const changed = changes(toStored);
    const { start_time, end_time } = toStored(draft);
    // One without the other could end before it starts, if another device has moved the event.
    const span = ('start_time' in changed || 'end_time' in changed) && { start_time, end_time };
    const move = { opened: entry.occurrenceDay, moved: draft.date || today };
    // Needed only when the times of a series change. For example, an occurrence opened on the 10th
    // and moved to the 12th passes both days on, so that what hangs on the old days can follow.
    const along = series && span && movedAlong(series, { ...changed, ...span }, move);
    // Order matters: explicit changes override what merely moves along, the pair of times
    // overrides both, and the id comes last.
    return updateEvent.mutateAsync({ ...along, ...changed, ...span, ...version });
  };
  // Called with true only from the replace dialog, which skips the question the user has just
  // answered.
  const save = async (mayReplace = false) => {
    if (isLog && !mayReplace) {
      // The id of an edited log is passed so that its own note isn't taken for one being replaced.
      const note = await findReplacedNote.mutateAsync({
        ...logColumns(draft, today),
        id: entry?.id,
      });
      // An empty note is falsy like null, so there is no question when nothing would be lost.
      if (note) return ask(note);
    }
    await saveCalendarEntry();
    const message = t(entry ? 'addEventModal.editSuccess' : 'addEventModal.success');
    showToast({ message, icon: 'event_available' });
    onClose();
  };

  // Shared by the log and the event layout, which place it among different fields.
  const description = (
    <TextArea
      label={t('addEventModal.description')}
      placeholder={t('addEventModal.notesPlaceholder')}
      value={draft.description}
      onChange={set('description')}
    />
  );

  return (
    <Sheet title={t(entry ? 'addEventModal.editTitle' : 'addEventModal.title')} onClose={onClose}>
      <Select
        label={t('addEventModal.calendar')}
        placeholder={t('addEventModal.calendarPlaceholder')}
        value={draft.calendar_id}
        onChange={(id) => set({ calendar_id: id })}
        options={offered.map((one) => ({
          value: one.id,
          label: isHabit(one) ? t('calendarPage.habitOption', { name: one.name }) : one.name,
        }))}
      />
      {isLog ? (
        <>
          <TextInput
            type="date"
            label={t('addEventModal.date')}
            value={draft.date}
            onChange={set('date')}
          />
          <OptionPicker
            variant="segments"
            label={t('addEventModal.trackingCompleted')}
            value={Number(draft.isDone)}
            onChange={(value) => set({ isDone: value === 1 })}
            options={[
              { value: 1, icon: 'check', label: t('calendarPage.done') },
              { value: 0, icon: 'close', label: t('calendarPage.notDone') },
            ]}
          />
          {description}
        </>
      ) : (
        <>
          <TextInput
            label={t('addEventModal.eventTitle')}
            placeholder={t('calendarPage.titlePlaceholder')}
            value={draft.title}
            onChange={set('title')}
          />
          <WhenFields form={draft} onChange={set} />
          <ColorAndReminder form={draft} onChange={set} />
          {description}
          <TextInput
            label={t('addEventModal.location')}
            placeholder={t('addEventModal.locationPlaceholder')}
            value={draft.location}
            onChange={set('location')}
          />
          <TimeZoneField value={draft.timezone} onChange={set('timezone')} />
          {!isAlone && <RecurrenceFields form={draft} firstDay={firstDay} onChange={set} />}
        </>
      )}
      <div data-footer className="space-y-3">
        {series && (
          <OptionPicker
            variant="segments"
            ariaLabel={t('addEventModal.editTitle')}
            value={scope}
            onChange={setScope}
            options={[
              { value: 'single', label: t('eventDetails.onlyThis') },
              { value: 'all', label: t('eventDetails.all') },
            ]}
          />
        )}
        <SaveButton
          disabled={!calendar || Boolean(error)}
          error={error || undefined}
          onPress={save}
        />
      </div>
      {replacedNote && (
        <ReplaceDialog
          title={t('calendarPage.replacesNote')}
          onReplace={() => save(true)}
          onClose={closeQuestion}
        >
          {replacedNote}
        </ReplaceDialog>
      )}
    </Sheet>
  );
}
