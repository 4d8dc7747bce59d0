/*
 * Shows seven days in a row and lets the user pick one by press, arrow or page key, or by swiping
 * a week. All of these end in `pick`, which reports the new date and, when the caller passes no
 * `value`, also keeps it here. The days are then worked out again around the selection, and a
 * coloured block slides behind the selected one. Days are compared by their day key, so the time
 * of day in a date plays no part.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { addDays, toDayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import { type DayMarks, dayTint, markOf } from './dates/marks';
import { stepOfKey } from './dates/stepOfKey';
import { useWeekSwipe } from './dates/useWeekSwipe';
import { Icon } from './Icon';

interface DateSelectorProps extends DayMarks {
  /** The page's own selection; without it the strip keeps one itself. */
  value?: Date;
  /**
   * Told of each pick, whether or not the caller holds the selection, and also when the selected
   * day is pressed again.
   */
  onDateChange?: (date: Date) => void;
  /** Bare colour names by day key. */
  dateColors?: Record<string, string>;
  /** Exactly seven days to show instead of those around the selection. */
  fixedDays?: Date[];
}

/**
 * Days to move for each key. The page keys jump by the length of the strip.
 */
const KEY_STEPS: Record<string, number> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  PageUp: -7,
  PageDown: 7,
};

export function DateSelector({
  value,
  onDateChange,
  dateColors = {},
  fixedDays,
  ...marks
}: DateSelectorProps) {
  const { t } = useTranslation();
  const [own, setOwn] = useState(() => new Date());
  const strip = useRef<HTMLDivElement>(null);
  // Set by the key handler and read after the render, because the button to be focused may not
  // exist until the new days are drawn. Presses and swipes leave it unset and so don't move the
  // focus.
  const followFocus = useRef(false);

  const selected = value ?? own;
  const selectedKey = toDayKey(selected);
  // The selection stands in the middle: with the 15th selected, the strip runs from the 12th to
  // the 18th. A `fixedDays` of any other length than seven is ignored.
  const days =
    fixedDays?.length === 7 ? fixedDays : [-3, -2, -1, 0, 1, 2, 3].map((n) => addDays(selected, n));
  // Also the position of the sliding block, which is one seventh wide and moves by its own width:
  // index 3 gives 300%. It is -1 when the selection lies outside `fixedDays`; then there is no
  // block and no day counts as pressed.
  const at = days.findIndex((day) => toDayKey(day) === selectedKey);

  // With a `value` from the caller the own state stays untouched, and the strip moves only when a
  // new `value` arrives.
  const pick = (date: Date) => {
    if (!value) setOwn(date);
    onDateChange?.(date);
  };
  // Swipes count in weeks, so one of them keeps the weekday.
  const swipe = useWeekSwipe((weeks) => pick(addDays(selected, weeks * 7)));

  const onKeyDown = (event: KeyboardEvent) => {
    const step = stepOfKey(event, KEY_STEPS);
    // Other keys go on to the browser; only a key that moves the selection has its default action,
    // such as scrolling, stopped.
    if (!step) return;
    event.preventDefault();
    followFocus.current = true;
    pick(addDays(selected, step));
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: the arrow keys move the focus with the selection
  useEffect(() => {
    if (!followFocus.current) return;
    followFocus.current = false;
    strip.current?.querySelector<HTMLElement>('[aria-pressed="true"]')?.focus();
  }, [selectedKey]);

  return (
    <div className="@container fixed-scale overflow-hidden rounded-2xl border border-outline-variant/60 bg-surface p-1.5">
      {/* biome-ignore lint/a11y/useSemanticElements: days aren't the fields of a form */}
      <div
        ref={strip}
        role="group"
        onKeyDown={onKeyDown}
        {...swipe}
        className="relative grid touch-pan-y grid-cols-7 transition-[translate] duration-450 ease-spring select-none"
      >
        {at >= 0 && (
          <span
            className="absolute inset-y-0 left-0 w-1/7 rounded-xl bg-primary shadow-md shadow-primary/25 transition-transform duration-450 ease-spring"
            style={{ transform: `translateX(${at * 100}%)` }}
          />
        )}
        {days.map((day, index) => (
          <StripDay
            key={toDayKey(day)}
            day={day}
            name={t('common.daysShort')[day.getDay()] ?? ''}
            isSelected={index === at}
            color={dateColors[toDayKey(day)]}
            marks={marks}
            onPress={() => pick(day)}
          />
        ))}
      </div>
    </div>
  );
}

interface StripDayProps {
  day: Date;
  name: string;
  isSelected: boolean;
  color?: string;
  marks: DayMarks;
  onPress: () => void;
}

function StripDay({ day, name, isSelected, color, marks, onPress }: StripDayProps) {
  const key = toDayKey(day);
  const isToday = key === toDayKey(new Date());
  const { icon, progress } = markOf(key, marks);
  // The selected day goes without its tint, because it already stands on the coloured block.
  const tint = color !== undefined && !isSelected ? dayTint(color) : '';
  // Being selected goes before being today: a selected today takes the colours of the selection
  // and, if it has no icon, a dot to tell it apart.
  const classes = isSelected
    ? 'scale-105 font-bold text-on-primary'
    : isToday
      ? 'font-bold text-primary'
      : 'text-on-surface';

  return (
    <button
      type="button"
      aria-pressed={isSelected}
      aria-current={isToday ? 'date' : undefined}
      onClick={onPress}
      className={`relative flex min-h-17 animate-pop-in flex-col items-center gap-0.5 rounded-xl pt-2 pb-1.5 -outline-offset-2 transition-[scale] ${classes} ${tint}`}
    >
      <span
        className={`text-[length:min(0.75rem,5.5cqi)] leading-[1.34] ${isSelected || (isToday && color === undefined) ? '' : 'font-normal text-on-surface-variant'}`}
      >
        {name}
      </span>{' '}
      <span className="text-[length:min(1.125rem,8cqi)] leading-tight tabular-nums">
        {day.getDate()}
      </span>
      <span className="flex h-3.5 items-center">
        {icon ? (
          <Icon
            name={icon.name}
            size={14}
            className={isSelected ? '' : icon.color}
            label={icon.label}
          />
        ) : (
          isSelected && isToday && <span className="size-1.5 rounded-full bg-current" />
        )}
      </span>
      {progress && (
        <span className="absolute inset-x-3 bottom-1 h-1 overflow-hidden rounded-full bg-outline-variant">
          <span
            className={`block h-full rounded-full ${progress.color}`}
            style={{ width: `${progress.percent}%` }}
          />
        </span>
      )}
    </button>
  );
}
