/*
 * Draws one month as a grid of day buttons under the names of the weekdays, and moves the focus
 * among them with the arrow keys. It keeps no selection of its own: a press hands the day to the
 * caller, and the `selected` that comes back decides which button is pressed and which takes the
 * Tab key. Days are compared by their day keys, so the time of day in `selected` doesn't matter.
 * The same keys look up the marks.
 */
import { type KeyboardEvent, useRef } from 'react';
import { toDayKey } from '@/core/dates';
import { useTranslation } from '@/core/texts';
import { Icon } from '../Icon';
import { type DayMarks, markOf } from './marks';
import { stepOfKey } from './stepOfKey';

interface MonthGridProps {
  /** Any day of the month shown. */
  month: Date;
  /**
   * May lie in another month; then no day here is pressed.
   */
  selected?: Date;
  marks: DayMarks;
  /**
   * Gets the day at local midnight, without the time of `selected`.
   */
  onPick: (day: Date) => void;
}

const KEY_STEPS: Record<string, number> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -7,
  ArrowDown: 7,
};

function daysOfMonth(month: Date): Date[] {
  const [year, index] = [month.getFullYear(), month.getMonth()];
  // Day 0 of the next month is the last of this one: for February 2026 it gives 28.
  const count = new Date(year, index + 1, 0).getDate();
  return Array.from({ length: count }, (_, at) => new Date(year, index, at + 1));
}

export function MonthGrid({ month, selected, marks, onPick }: MonthGridProps) {
  const { t } = useTranslation();
  const grid = useRef<HTMLDivElement>(null);
  const days = daysOfMonth(month);
  const selectedKey = selected && toDayKey(selected);
  // Without the selected day in this month `findIndex` gives -1, and the first day takes the Tab
  // key; otherwise the grid couldn't be reached by keyboard.
  const reachable = Math.max(
    days.findIndex((day) => toDayKey(day) === selectedKey),
    0,
  );

  const onKeyDown = (event: KeyboardEvent) => {
    // The grid holds one button per day in order, so a step in days is also a step in the list. Up
    // from the 3rd asks for index 2 - 7 = -5, finds nothing and leaves the focus where it is; the
    // month doesn't turn. The default is prevented even then, so the page doesn't scroll.
    const step = stepOfKey(event, KEY_STEPS);
    const buttons: (Element | null)[] = [...(grid.current?.querySelectorAll('button') ?? [])];
    const at = buttons.indexOf(document.activeElement);
    if (!step || at < 0) return;
    event.preventDefault();
    const next = buttons[at + step];
    if (next instanceof HTMLElement) next.focus();
  };

  return (
    <>
      <div className="grid grid-cols-7 text-center text-[length:min(0.75rem,4.5vw)] font-medium whitespace-nowrap text-on-surface-variant">
        {t('common.daysShort').map((name) => (
          <span key={name}>{name}</span>
        ))}
      </div>
      {/* biome-ignore lint/a11y/useSemanticElements: days aren't the fields of a form */}
      <div
        ref={grid}
        role="group"
        onKeyDown={onKeyDown}
        className="grid fixed-scale grid-cols-7 gap-1 text-[length:min(1rem,6.5vw)]"
      >
        {days.map((day, index) => (
          <MonthDay
            key={day.getDate()}
            day={day}
            isSelected={toDayKey(day) === selectedKey}
            isReachable={index === reachable}
            marks={marks}
            onPress={() => onPick(day)}
          />
        ))}
      </div>
    </>
  );
}

interface MonthDayProps {
  day: Date;
  isSelected: boolean;
  /** One day takes the Tab key; the arrow keys lead to the others. */
  isReachable: boolean;
  marks: DayMarks;
  onPress: () => void;
}

/**
 * Only the 1st is given a column, its weekday plus one, and the others flow on from it. 1 January
 * 2026 is a Thursday, so it starts in column 5; the weekday names must therefore begin with
 * Sunday.
 */
function MonthDay({ day, isSelected, isReachable, marks, onPress }: MonthDayProps) {
  const { t } = useTranslation();
  const key = toDayKey(day);
  const today = toDayKey(new Date());
  const { icon, progress } = markOf(key, marks);

  // Day keys start with the year and are padded with zeros, so comparing them as text compares the
  // days. The order of the assignments ranks the looks: selected over today, today over past.
  let classes = key < today ? 'text-on-surface-variant' : '';
  if (key === today)
    classes = 'border border-primary bg-surface-container-high font-bold text-primary';
  if (isSelected) classes = 'bg-primary font-bold text-on-primary';

  return (
    <button
      type="button"
      aria-pressed={isSelected}
      aria-current={key === today ? 'date' : undefined}
      aria-label={day.toLocaleDateString(t('common.locale'), { dateStyle: 'full' })}
      tabIndex={isReachable ? 0 : -1}
      onClick={onPress}
      style={day.getDate() === 1 ? { gridColumnStart: day.getDay() + 1 } : undefined}
      className={`relative flex h-12 min-w-0 flex-col items-center justify-center overflow-hidden rounded-xl tabular-nums transition-colors ${classes} ${isSelected ? '' : 'hover:bg-surface-container-high'}`}
    >
      {progress && !isSelected && (
        <span
          className={`absolute inset-x-0 bottom-0 opacity-30 ${progress.color}`}
          style={{ height: `${progress.percent}%` }}
        />
      )}
      <span className="relative">{day.getDate()}</span>
      {icon && (
        <Icon
          name={icon.name}
          size={12}
          className={`absolute bottom-0.5 ${isSelected ? '' : icon.color}`}
        />
      )}
    </button>
  );
}
