/*
 * Lists the habits for the selected day, each with its result and an edit button, or with a button
 * that marks it done. Marking writes a log with value 1; when that log arrives through `marks`,
 * the card swaps the one button for the other and hands over the keyboard focus. Editing is left
 * to the parent through `onEventClick`.
 */
import { useRef } from 'react';
import { type DayKey, toDayKey } from '@/core/dates';
import { formatDayAndMonth } from '@/core/formats';
import { reasonFor } from '@/core/notices/failure';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { resolveColorStyle } from '@/ui/colors';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { useRunOnce } from '@/ui/useRunOnce';
import { useUpsertTrackingLog } from '../data/habitLogs';
import type { Calendar, CalendarEntry } from '../rules/entry';
import { isDone } from '../rules/metrics';
import type { ViewProps } from './viewProps';

export function HabitsDayPanel({ marks, habits, selectedDate, onEventClick }: ViewProps) {
  const { t, language } = useTranslation();
  // Returning early is allowed here because no hook follows in this component; those for marking
  // belong to each card.
  if (habits.length === 0) return null;
  const day = toDayKey(selectedDate);
  const logs = marks.get(day) ?? [];

  return (
    <section>
      <h2 className="mb-2 flex items-center gap-2 px-1 text-sm font-semibold text-on-surface-variant">
        <Icon name="track_changes" size={18} />
        {t('calendarPage.habitsFor', { day: formatDayAndMonth(selectedDate, language) })}
      </h2>
      <ul className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,24rem),1fr))] gap-2">
        {habits.map((habit) => (
          <HabitCard
            key={`${habit.id} ${day}`}
            habit={habit}
            day={day}
            log={logs.find((log) => log.calendar_id === habit.id)}
            onEdit={onEventClick}
          />
        ))}
      </ul>
    </section>
  );
}

interface HabitCardProps {
  habit: Calendar;
  day: DayKey;
  /**
   * `undefined` means nothing was logged that day, which differs from a log that says the habit
   * was not done.
   */
  log: CalendarEntry | undefined;
  onEdit: (log: CalendarEntry) => void;
}

/**
 * The list's key joins habit and day, so choosing another day mounts a new card and no running
 * state or focus flag carries over.
 */
function HabitCard({ habit, day, log, onEdit }: HabitCardProps) {
  const { t } = useTranslation();
  const upsert = useUpsertTrackingLog();
  // A failure without a known reason falls back to the general message.
  const { run, isRunning } = useRunOnce((error) =>
    showError(t(reasonFor(error) ?? 'calendarPage.markFailed')),
  );
  // A ref, because setting it needs no render and the value must last until the log arrives.
  const hasMarked = useRef(false);
  // The pressed button goes, and the one that comes instead takes its focus.
  const followMark = (button: HTMLButtonElement | null) => {
    // Removing a focused button leaves the focus on `body`. Testing for that avoids pulling the
    // focus away from something the user has moved to meanwhile.
    if (button && hasMarked.current && document.activeElement === document.body) button.focus();
    // Clearing the flag lets one press move the focus once, not again on later renders.
    hasMarked.current = false;
  };
  const style = resolveColorStyle(habit.color);
  // A log that isn't done turns the card red, while the dot keeps the habit's own colour from
  // `style`. Without a log, tint and border go unused.
  const { tint, border } = log && !isDone(log) ? resolveColorStyle('red') : style;

  return (
    <li
      className={`flex min-h-14 flex-wrap items-center justify-end gap-x-2 rounded-2xl border py-1 pr-1.5 pl-4 transition-colors ${log ? `${tint} ${border}` : 'border-outline-variant/60 bg-surface'}`}
    >
      <span className={`size-2.5 shrink-0 rounded-full ${style.solid}`} />
      <span className="min-w-24 flex-1 py-1 font-medium">{habit.name}</span>
      {log ? (
        <>
          <span
            className={`flex items-center gap-1 rounded-full bg-surface px-2.5 py-1 text-xs font-semibold ${isDone(log) ? 'text-green-500' : 'text-red-500'}`}
          >
            <Icon name={isDone(log) ? 'check_circle' : 'cancel'} size={16} />
            {t(isDone(log) ? 'calendarPage.done' : 'calendarPage.notDone')}
          </span>
          <IconButton
            ref={followMark}
            icon="edit"
            size={20}
            label={t('calendarPage.editLog')}
            onPress={() => onEdit(log)}
          />
        </>
      ) : (
        <button
          type="button"
          disabled={isRunning}
          onClick={() => {
            // Set before the write starts, since the log may show up before the promise settles.
            hasMarked.current = true;
            void run(() => upsert.mutateAsync({ calendar_id: habit.id, date: day, value: 1 }));
          }}
          className="flex min-h-11 items-center gap-1.5 rounded-xl px-3 text-sm font-semibold text-primary transition hover:bg-primary/10 disabled:opacity-50"
        >
          <Icon name="add_task" size={18} />
          {t('calendarPage.markDone')}
        </button>
      )}
    </li>
  );
}
