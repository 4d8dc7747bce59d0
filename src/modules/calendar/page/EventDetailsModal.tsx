/*
 * Shows one calendar entry and lets the user edit or delete it. Edit replaces the whole sheet with
 * the editor, which gets the same onClose. Delete opens a confirmation inside the sheet, where a
 * countdown holds back the button. The confirmation picks between one occurrence and the whole
 * event, waits for the mutation and then calls onDeleted, which is the sheet's onClose; a failed
 * deletion skips that call, so the sheet stays open.
 */
import { type ReactNode, useState } from 'react';
import { formatDisplayDate } from '@/core/formats';
import { reasonFor } from '@/core/notices/failure';
import { showError, showToast } from '@/core/notices/toast';
import { showUndoToast } from '@/core/notices/undo';
import { useTranslation } from '@/core/texts';
import { resolveColorStyle } from '@/ui/colors';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { OptionPicker } from '@/ui/OptionPicker';
import { Sheet } from '@/ui/Sheet';
import { useCountdown } from '@/ui/useClock';
import { useFocusAfterRemoval } from '@/ui/useFocusAfterRemoval';
import { useRunOnce } from '@/ui/useRunOnce';
import type { CloseSheet } from '@/ui/useSheet';
import { restoreEvent, useDeleteEvent, useDeleteOccurrence } from '../data/events';
import { EventEditorModal } from '../editors/EventEditorModal';
import type { Calendar, CalendarEntry } from '../rules/entry';
import { timeText, ZoneBadge } from '../views/entryParts';

const DELETE_DELAY_SECONDS = 5;

interface EventDetailsModalProps {
  entry: CalendarEntry;
  calendars: Calendar[];
  onClose: CloseSheet;
}

/** Imports the editor directly: while a lazy one loads, no sheet would be open to hold the history entry. */
export function EventDetailsModal({ entry, calendars, onClose }: EventDetailsModalProps) {
  const { t, language } = useTranslation();
  // Holds the entry as it was when edit was pressed, so a refetch that replaces the prop doesn't
  // change it under the editor.
  const [editing, setEditing] = useState<CalendarEntry>();
  const [isConfirming, setConfirming] = useState(false);
  // The count is 1 while the confirmation is open and 0 after cancelling, so closing it looks to
  // the hook like a removal and the title can take the focus.
  const title = useFocusAfterRemoval<HTMLHeadingElement>(Number(isConfirming));
  const countdown = useCountdown(DELETE_DELAY_SECONDS);
  const { tint, text } = resolveColorStyle(entry.color);
  // Any frequency but monthly is labelled weekly, also a missing one; the label is only rendered
  // for recurring entries.
  const frequency = entry.recurrence_frequency === 'monthly' ? 'monthly' : 'weekly';

  // Must stay below the hooks: returning before one of them would change how many run between
  // renders, which React forbids.
  if (editing) {
    return (
      <EventEditorModal
        entry={editing}
        calendars={calendars}
        day={editing.date}
        onClose={onClose}
      />
    );
  }

  // Each opening starts again at the full five seconds, because cancelling only hides the
  // confirmation and doesn't touch the countdown.
  const askToDelete = () => {
    countdown.start(DELETE_DELAY_SECONDS);
    setConfirming(true);
  };
  const actions = (
    <>
      <IconButton icon="edit" label={t('common.edit')} onPress={() => setEditing(entry)} />
      <IconButton icon="delete" variant="danger" label={t('common.delete')} onPress={askToDelete} />
    </>
  );

  return (
    <Sheet title={t('eventDetails.title')} actions={!isConfirming && actions} onClose={onClose}>
      <div className="flex items-center gap-4">
        <span
          className={`flex size-14 shrink-0 items-center justify-center rounded-2xl ${tint} ${text}`}
        >
          <Icon name={entry.icon || 'event'} size={28} />
        </span>
        <div className="min-w-0">
          <h3 ref={title} tabIndex={-1} className="text-xl font-semibold outline-none">
            {entry.title}
          </h3>
          <p className="mt-1.5 flex flex-wrap gap-2 text-xs font-medium *:max-w-full *:rounded-full *:px-2.5 *:py-1">
            <span className={`${tint} ${text}`}>{entry.calendar}</span>
            <span className="bg-surface-container">{t('calendarPage.event')}</span>
          </p>
        </div>
      </div>
      <div className="divide-y divide-outline-variant/60 rounded-2xl bg-surface-container-low px-4">
        <Detail icon="schedule">
          <span className="flex items-center gap-2 font-medium">
            {formatDisplayDate(entry.date, language)}
            {entry.is_recurring && (
              <span title={t(`addEventModal.${frequency}`)} className="flex text-primary">
                <Icon name="repeat" size={18} label={t(`addEventModal.${frequency}`)} />
              </span>
            )}
          </span>
          <span className="flex flex-wrap items-center gap-2 text-sm text-on-surface-variant">
            {timeText(entry, t)}
            <ZoneBadge zone={entry.timezone} />
          </span>
        </Detail>
        {entry.location && <Detail icon="place">{entry.location}</Detail>}
        {entry.description && <Detail icon="notes">{entry.description}</Detail>}
      </div>
      {isConfirming && (
        <DeleteConfirmation
          entry={entry}
          secondsLeft={countdown.secondsLeft}
          onCancel={() => setConfirming(false)}
          onDeleted={onClose}
        />
      )}
    </Sheet>
  );
}

function Detail({ icon, children }: { icon: string; children: ReactNode }) {
  return (
    <div className="flex gap-3 py-3.5">
      <Icon name={icon} size={22} className="text-on-surface-variant" />
      <div className="min-w-0 whitespace-pre-wrap">{children}</div>
    </div>
  );
}

interface DeleteConfirmationProps {
  entry: CalendarEntry;
  secondsLeft: number;
  onCancel: () => void;
  onDeleted: () => void;
}

function DeleteConfirmation({ entry, secondsLeft, onCancel, onDeleted }: DeleteConfirmationProps) {
  const { t } = useTranslation();
  // Starts with the smaller deletion, so that removing a whole series takes a deliberate choice.
  const [scope, setScope] = useState<'single' | 'all'>('single');
  const deleteEvent = useDeleteEvent();
  const deleteOccurrence = useDeleteOccurrence();
  const { run, isRunning } = useRunOnce((error) =>
    showError(t(reasonFor(error) ?? 'common.controls.deleteFailed')),
  );
  // An occurrence can have an id of its own, so the mutations get the id of the stored event where
  // the entry names one.
  const id = entry.original_id ?? entry.id;

  // Deletes the whole event. The mutation's result decides about undo: without a copy a plain
  // toast appears, with one the toast offers to restore it. A falsy answer from restoreEvent
  // becomes an error toast.
  const deleteWithUndo = async () => {
    const copy = await deleteEvent.mutateAsync(id);
    const message = t('calendar.eventDeletedToast');
    if (!copy) return showToast({ message, icon: 'delete' });
    const onUndo = async () => {
      if (!(await restoreEvent(copy))) showError(t('calendarPage.restoreFailed'));
    };
    showUndoToast({ message, onUndo });
  };
  // An event that doesn't repeat ignores the scope. For one occurrence, occurrenceDay goes before
  // the shown date, as the two can differ: a series at 01:00 in Madrid has the occurrenceDay
  // 2025-04-02 where a device in Bogotá shows 2025-04-01.
  const deleteCalendarEntry = async () => {
    if (!entry.is_recurring || scope === 'all') await deleteWithUndo();
    else await deleteOccurrence.mutateAsync({ id, day: entry.occurrenceDay ?? entry.date });
    // Reached only after the deletion succeeded; a rejection leaves the function before it.
    onDeleted();
  };

  return (
    <div data-footer className="animate-fade-in space-y-3">
      {entry.is_recurring && (
        <OptionPicker
          variant="segments"
          ariaLabel={t('eventDetails.delete')}
          value={scope}
          onChange={setScope}
          options={[
            { value: 'single', label: t('eventDetails.onlyThis') },
            { value: 'all', label: t('eventDetails.all') },
          ]}
        />
      )}
      <div className="flex items-center gap-2">
        <button
          type="button"
          disabled={secondsLeft > 0 || isRunning}
          onClick={() => void run(deleteCalendarEntry)}
          className="control-button bg-error text-on-error tabular-nums"
        >
          {t('eventDetails.deleteConfirm')}
          {secondsLeft > 0 && ` (${secondsLeft}s)`}
        </button>
        {/* The button that had the focus is gone. */}
        <IconButton autoFocus icon="close" label={t('common.cancel')} onPress={onCancel} />
      </div>
    </div>
  );
}
