/*
 * Draws the seven days from `startOfWeek` of the selected date: a row of day headings with the
 * all-day entries, and below it a scrolling area of 24 hours in which timed entries are placed by
 * offset and height. `WeekTimeGrid` builds the list of days once and hands it to both rows, so
 * that their columns show the same dates and entries. Nothing is changed here: clicks, drops and
 * week steps go out through the callbacks in the props, and the new state comes back as props.
 */
import { addDays, type DayKey, minuteOfDay, startOfWeek, toDayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import { resolveColorStyle } from '@/ui/colors';
import { Icon } from '@/ui/Icon';
import { useNow, useToday } from '@/ui/useClock';
import { type CalendarEntry, isAllDay } from '../rules/entry';
import { HOUR_HEIGHT_PX, layoutOverlappingEvents, type WeekBlock } from '../rules/weekLayout';
import { dragSource, dropTarget } from './dragging';
import { isForeignZone, startText, ZoneBadge } from './entryParts';
import { HabitsDayPanel } from './HabitsDayPanel';
import { PeriodHeader } from './PeriodHeader';
import type { GridProps } from './viewProps';

const HOURS = Array.from({ length: 24 }, (_, hour) => hour);
/**
 * Sets only where the area stands when it first appears. The earlier hours are drawn as well and
 * can be reached by scrolling up.
 */
const FIRST_HOUR_SHOWN = 8;
/** A lower block has no room for its time. */
const COMPACT_PX = 44;

/** Both rows have the same scrollbar gutter, so that their columns line up. */
const ROW =
  'grid grid-cols-[2.75rem_repeat(7,minmax(0,1fr))] overflow-y-auto [scrollbar-gutter:stable] [scrollbar-width:thin]';

/**
 * `date` serves the heading and `onDateSelect`; `key` serves lookups, comparisons and drops, as
 * two `Date` objects for one day are never equal under `===`.
 */
interface WeekDay {
  date: Date;
  key: DayKey;
  entries: CalendarEntry[];
}

/**
 * Used as a ref, so React calls it with the element on mounting and with null on unmounting. It
 * has to stay outside the component: a function created in each render would be a new ref each
 * time, and the area would jump back to the morning whenever the clock or the entries cause a
 * render.
 */
function scrollToMorning(area: HTMLElement | null) {
  // A little higher, so that the hour's label isn't cut.
  if (area) area.scrollTop = FIRST_HOUR_SHOWN * HOUR_HEIGHT_PX - 10;
}

/**
 * With `isTrackingFilter` the hour area is left out, since the tracking entries are filtered out
 * of `week` anyway. The heading row stays, so that a day can still be chosen, and `HabitsDayPanel`
 * gets the unfiltered props.
 */
export function WeekTimeGrid(props: GridProps & { isTrackingFilter: boolean }) {
  const { days, selectedDate, onDateSelect, isTrackingFilter } = props;
  // The header names the month of this day, so a week that spans two months carries the name of
  // the one in which it begins. Steps count from `selectedDate` instead, which keeps the weekday:
  // from a Wednesday, a step of 1 adds 7 days and selects the next Wednesday.
  const monday = startOfWeek(selectedDate);
  const week = Array.from({ length: 7 }, (_, index): WeekDay => {
    const date = addDays(monday, index);
    const key = toDayKey(date);
    // A day may be missing from the map; the empty list lets both rows filter without a check.
    return { date, key, entries: days.get(key)?.filter((entry) => !entry.isTracking) ?? [] };
  });

  return (
    <>
      <div className="control-card @container flex max-h-150 flex-col overflow-hidden">
        <PeriodHeader
          month={monday}
          onStep={(step) => onDateSelect(addDays(selectedDate, step * 7))}
        />
        <AllDayRow {...props} week={week} />
        {!isTrackingFilter && <HourArea {...props} week={week} />}
      </div>
      <HabitsDayPanel {...props} />
    </>
  );
}

type RowProps = GridProps & { week: WeekDay[] };

/**
 * Serves as the heading of the hour area too. A drop here reports the entry's id and the day's
 * key, just as a drop among the hours does, so the height at which an entry is let go has no
 * effect in either.
 */
function AllDayRow({ week, selectedDate, onDateSelect, onEventClick, onEventDrop }: RowProps) {
  const { t } = useTranslation();
  const today = useToday();
  const selected = toDayKey(selectedDate);
  return (
    <div className={`${ROW} max-h-44 shrink-0 pb-1`}>
      <span className="self-end px-0.5 pb-1 text-center text-xs leading-tight text-on-surface-variant">
        {t('calendar.allDay')}
      </span>
      {week.map(({ date, key, entries }) => (
        <div
          key={key}
          {...dropTarget((id) => onEventDrop(id, key))}
          className="flex flex-col gap-0.5 rounded-lg px-px data-drop:bg-primary/15"
        >
          <button
            type="button"
            aria-pressed={key === selected}
            aria-current={key === today ? 'date' : undefined}
            onClick={() => onDateSelect(date)}
            className="flex flex-col items-center gap-0.5 rounded-xl py-1 text-[min(0.75rem,3.75vw)] text-on-surface-variant -outline-offset-2 aria-pressed:font-bold aria-pressed:text-primary"
          >
            {t('common.daysShort')[date.getDay()]}{' '}
            <span
              className={`flex aspect-square w-8 max-w-full items-center justify-center rounded-full text-[min(0.875rem,4.5vw)] font-semibold tabular-nums ${key === selected ? 'bg-primary text-on-primary' : `text-on-surface ${key === today ? 'ring-2 ring-primary ring-inset' : ''}`}`}
            >
              {date.getDate()}
            </span>
          </button>
          {entries.filter(isAllDay).map((entry) => (
            <button
              key={entry.id}
              type="button"
              title={entry.title}
              {...dragSource(entry)}
              onClick={() => onEventClick(entry)}
              className={`min-h-6 truncate rounded-md px-1 text-left text-[min(0.75rem,4vw)] leading-snug font-medium ${resolveColorStyle(entry.color).solid}`}
            >
              {entry.title}
            </button>
          ))}
        </div>
      ))}
    </div>
  );
}

/**
 * The line for the present time uses the minute of the day directly as its offset in pixels, while
 * the hour lines use `HOUR_HEIGHT_PX`. The two agree only at 60 pixels an hour: 9:30 is minute
 * 570, halfway between the lines at 540 and 600. The line is drawn only in a week that contains
 * today.
 */
function HourArea({ week, onEventClick, onEventDrop }: RowProps) {
  const { t } = useTranslation();
  const now = useNow();
  // Derived from the same `now` as the line, so that the tinted column and the line can't disagree
  // around midnight.
  const today = toDayKey(now);
  return (
    <section
      ref={scrollToMorning}
      aria-label={t('calendarPage.hours')}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
      tabIndex={0}
      className={`${ROW} relative isolate min-h-0 border-t border-outline-variant/60 -outline-offset-2`}
    >
      <div style={{ height: HOURS.length * HOUR_HEIGHT_PX }}>
        {HOURS.map((hour) => (
          <HourLine key={hour} hour={hour} />
        ))}
      </div>
      {week.map(({ key, entries }) => (
        <div
          key={key}
          data-day={key}
          {...dropTarget((id) => onEventDrop(id, key))}
          className={`relative border-l border-outline-variant/40 data-drop:bg-primary/15 ${key === today ? 'bg-primary/5' : ''}`}
        >
          {layoutOverlappingEvents(entries.filter((entry) => !isAllDay(entry))).map((block) => (
            <Block key={block.entry.id} {...block} onPress={() => onEventClick(block.entry)} />
          ))}
        </div>
      ))}
      {week.some(({ key }) => key === today) && (
        <div
          style={{ top: minuteOfDay(now) }}
          className="pointer-events-none absolute right-0 left-11 h-0.5 bg-error"
        >
          <span className="absolute -top-0.75 -left-1 size-2 rounded-full bg-error" />
        </div>
      )}
    </section>
  );
}

/**
 * Even hours get a solid line and a label, odd ones only a dashed line. `hour % 12 || 12` turns 0
 * into 12 AM, 12 into 12 PM and 14 into 2 PM. The label is raised to sit level with its line,
 * except at hour 0, where it would stick out above the area. `left-11` and `w-11` match the
 * 2.75rem of the first column in `ROW`.
 */
function HourLine({ hour }: { hour: number }) {
  const isEven = hour % 2 === 0;
  return (
    <div
      style={{ top: hour * HOUR_HEIGHT_PX }}
      className={`absolute right-0 left-11 border-t ${isEven ? 'border-outline-variant/70' : 'border-dashed border-outline-variant/40'}`}
    >
      {isEven && (
        <span
          className={`absolute right-full w-11 pr-1 text-right text-xs whitespace-nowrap text-on-surface-variant ${hour > 0 ? '-top-2' : ''}`}
        >
          {hour % 12 || 12} {hour < 12 ? 'AM' : 'PM'}
        </span>
      )}
    </div>
  );
}

/**
 * The drawn box is 1 pixel smaller at the top and at the bottom, which keeps touching blocks
 * apart: a top of 120 and a height of 60 fill 121 to 179.
 */
function Block({ entry, top, height, onPress }: WeekBlock & { onPress: () => void }) {
  const { t } = useTranslation();
  const { tint, border, text } = resolveColorStyle(entry.color);
  const start = startText(entry, t);
  // Keeps the start within reach as a tooltip where the block is too low or too narrow to show it.
  // Without a start the brackets are dropped too.
  const label = start ? `${entry.title} (${start})` : entry.title;
  // Measured before the 2 pixels are taken off, so a height of exactly 44 still shows the time.
  const isCompact = height < COMPACT_PX;
  // The badge costs the title a line: a block that isn't compact clamps it to one line instead of
  // two.
  const hasBadge = isForeignZone(entry.timezone);
  // There the zone stands beside the title.
  const isShort = height < HOUR_HEIGHT_PX;
  return (
    <button
      type="button"
      title={label}
      {...dragSource(entry)}
      onClick={onPress}
      style={{ top: top + 1, height: height - 2 }}
      className={`absolute inset-x-px flex flex-col overflow-hidden rounded-md border-l-3 py-1 pl-0.5 wrap-normal text-left text-[min(0.75rem,4vw)] leading-tight @md:px-1 ${tint} ${border}`}
    >
      {!isCompact && (
        <span
          className={`hidden max-w-full shrink-0 truncate font-medium tabular-nums @md:block ${text}`}
        >
          {start}
        </span>
      )}
      <span className={`flex max-w-full shrink-0 ${isShort ? 'gap-1' : 'flex-col'}`}>
        <span
          className={`max-w-full min-w-0 @md:font-semibold @md:text-ellipsis ${isCompact ? 'whitespace-nowrap overflow-hidden' : hasBadge ? 'line-clamp-1' : 'line-clamp-2'}`}
        >
          {entry.icon && (
            <Icon name={entry.icon} size={12} className="mr-0.5 hidden @md:inline-block" />
          )}
          {entry.title}
        </span>
        {hasBadge && (
          <span className={`hidden @md:flex ${isShort ? 'min-w-2/5' : 'max-w-full'}`}>
            <ZoneBadge zone={entry.timezone} />
          </span>
        )}
      </span>
    </button>
  );
}
