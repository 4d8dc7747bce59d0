/*
 * Draws the month of the selected date as a grid of day buttons, followed by that day's habits and
 * events. The grid keeps no month of its own: stepping to another month or pressing a day calls
 * `onDateSelect`, and the new `selectedDate` decides what is drawn. An event row can be dragged
 * onto a day, whose cell then reports the entry's id and its own key through `onEventDrop`.
 */
import { addMonths, toDayKey } from '@/core/dates';
import { formatDisplayDate } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { resolveColorBackground } from '@/ui/colors';
import { Icon } from '@/ui/Icon';
import { useToday } from '@/ui/useClock';
import { eventsForMonthDay } from '../rules/days';
import type { CalendarEntry } from '../rules/entry';
import { daysOfRange, isDone } from '../rules/metrics';
import { dragSource, dropTarget } from './dragging';
import { ENTRY_CARD, EntryMark, startText } from './entryParts';
import { HabitsDayPanel } from './HabitsDayPanel';
import { PeriodHeader } from './PeriodHeader';
import type { GridProps } from './viewProps';

/**
 * Weekday numbers as `getDay` gives them, with Sunday as 0, put in the order of the columns. They
 * also serve as indexes into the short day names.
 */
const MONDAY_FIRST = [1, 2, 3, 4, 5, 6, 0];

export function MonthGrid(props: GridProps) {
  const { days, selectedDate, onDateSelect, onEventClick } = props;
  const { t } = useTranslation();
  // Habit logs are taken out here because `HabitsDayPanel` lists them; the day cells still show
  // both kinds.
  const events = eventsForMonthDay(days, toDayKey(selectedDate)).filter((one) => !one.isTracking);

  return (
    <>
      <div className="control-card">
        <PeriodHeader
          month={selectedDate}
          onStep={(step) => onDateSelect(addMonths(selectedDate, step))}
        />
        <div className="grid fixed-scale grid-cols-7 gap-0.5 px-2 pb-3">
          {MONDAY_FIRST.map((weekday) => (
            <span
              key={weekday}
              className="pb-1 text-center text-[min(0.75rem,4vw)] font-medium text-on-surface-variant"
            >
              {t('common.daysShort')[weekday]}
            </span>
          ))}
          {daysOfRange('current_month', selectedDate).map((date) => (
            <DayCell key={date.getDate()} {...props} date={date} />
          ))}
        </div>
      </div>
      <HabitsDayPanel {...props} />
      {events.length > 0 && (
        <section>
          <h2 className="mb-2 px-1 text-sm font-semibold text-on-surface-variant">
            {t('calendarPage.eventCount', { n: events.length })}
          </h2>
          <ul className="space-y-2">
            {events.map((entry) => (
              <li key={entry.id}>
                <EventRow entry={entry} onPress={() => onEventClick(entry)} />
              </li>
            ))}
          </ul>
        </section>
      )}
    </>
  );
}

/**
 * Only the 1st is given a column, and the days after it flow on from there. 1 March 2025 is a
 * Saturday, so `getDay` gives 6 and the sixth column; a Sunday gives 0, which `|| 7` turns into
 * the last one.
 */
function DayCell({
  date,
  days,
  selectedDate,
  onDateSelect,
  onEventDrop,
}: GridProps & { date: Date }) {
  const { t, language } = useTranslation();
  // The same key finds the day's entries, marks today and the selection, and names the target of a
  // drop.
  const key = toDayKey(date);
  const isToday = key === useToday();
  const isSelected = key === toDayKey(selectedDate);
  // Up to two logs and two events become dots, and a grey one is added above four entries. Three
  // logs and two events, for example, show two dots of each kind and the grey one.
  const entries = eventsForMonthDay(days, key);
  // All the day's logs share the square behind the number in equal strips, in the habit's colour
  // if done and in the error colour if not.
  const logs = entries.filter((entry) => entry.isTracking);
  const events = entries.filter((entry) => !entry.isTracking);
  // Selection wins over today, so the selected day looks the same on any date; `aria-current`
  // still marks today.
  const circle = isSelected
    ? 'scale-110 bg-primary font-bold text-on-primary'
    : isToday
      ? 'bg-secondary font-bold text-on-secondary'
      : '';

  return (
    <button
      type="button"
      aria-label={formatDisplayDate(key, language)}
      aria-description={
        events.length ? t('calendarPage.eventCount', { n: events.length }) : undefined
      }
      aria-pressed={isSelected}
      aria-current={isToday ? 'date' : undefined}
      data-day={key}
      {...dropTarget((id) => onEventDrop(id, key))}
      onClick={() => onDateSelect(date)}
      style={date.getDate() === 1 ? { gridColumnStart: date.getDay() || 7 } : undefined}
      className="flex h-15 min-w-0 flex-col items-center gap-1 rounded-xl pt-1 transition-colors hover:bg-surface-container data-drop:bg-primary/15 md:h-17 md:pt-2"
    >
      <span className="relative flex aspect-square w-10 max-w-full items-center justify-center">
        <span className="absolute inset-0 flex overflow-hidden rounded-xl opacity-30">
          {logs.map((log) => (
            <span
              key={log.id}
              className={`flex-1 ${isDone(log) ? resolveColorBackground(log.color) : 'bg-error'}`}
            />
          ))}
        </span>
        <span
          className={`relative flex aspect-square w-4/5 items-center justify-center rounded-full text-[min(0.875rem,5.5vw)] tabular-nums transition-transform ${circle}`}
        >
          {date.getDate()}
        </span>
      </span>
      <span className="flex gap-px *:size-1.5 sm:gap-0.5">
        {logs.slice(0, 2).map(({ id, title, color }) => (
          <span key={id} title={title} className={resolveColorBackground(color, 'bg-orange-500')} />
        ))}
        {events.slice(0, 2).map(({ id, title, color }) => (
          <span
            key={id}
            title={title}
            className={`rounded-full ${resolveColorBackground(color)}`}
          />
        ))}
        {entries.length > 4 && <span className="rounded-full bg-outline" />}
      </span>
    </button>
  );
}

/**
 * A press opens the entry, and dragging carries it to a day cell. Start text and calendar name are
 * joined after dropping empty ones, so no separator is left dangling when either is missing.
 */
function EventRow({ entry, onPress }: { entry: CalendarEntry; onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      {...dragSource(entry)}
      onClick={onPress}
      className={`${ENTRY_CARD} items-center`}
    >
      <EntryMark entry={entry} />
      <span className="min-w-0 flex-1 *:block *:truncate">
        <span className="font-medium">{entry.title}</span>
        <span className="text-sm text-on-surface-variant">
          {[startText(entry, t), entry.calendar].filter(Boolean).join(' · ')}
        </span>
      </span>
      <Icon name="chevron_right" size={22} className="text-on-surface-variant" />
    </button>
  );
}
