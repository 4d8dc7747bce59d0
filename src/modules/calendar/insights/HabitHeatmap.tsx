/*
 * Draws one square per day of a chosen range and colours the days on which a selected habit was
 * done. Done marks are grouped by day once, then each render narrows them to the selected habits
 * and counts the days that have some left. Selection and range are local state, while the
 * effective selection is derived, so it survives changes to the habit list. Square uses the same
 * colour map as the habit buttons, which keeps the two matching.
 */
import { useMemo, useState } from 'react';
import { toDayKey } from '@/core/dates';
import { formatDisplayDate } from '@/core/formats';
import { percentOf } from '@/core/numbers';
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { habitColor } from '../rules/colors';
import { groupByDay } from '../rules/days';
import type { Calendar, CalendarEntry } from '../rules/entry';
import {
  daysOfRange,
  HEATMAP_RANGES,
  type HeatmapRange,
  isDone,
  toggleHabit,
} from '../rules/metrics';

interface HabitHeatmapProps {
  habits: Calendar[];
  marks: CalendarEntry[];
}

export function HabitHeatmap({ habits, marks }: HabitHeatmapProps) {
  const { t } = useTranslation();
  const [picked, setPicked] = useState<readonly string[]>([]);
  const [range, setRange] = useState<HeatmapRange>('current_month');
  // Memoised on marks alone, so picking habits or another range doesn't regroup them.
  const doneByDay = useMemo(() => groupByDay(marks.filter(isDone)), [marks]);

  // habitColor also gets the position in the list, so the order of habits can matter to their
  // colours.
  const colors = new Map(habits.map(({ id, color }, index) => [id, habitColor(color, index)]));
  // Drops picked ids whose habit no longer exists. If 'a' and 'b' were picked and 'a' is gone, 'b'
  // remains.
  const existing = picked.filter((id) => colors.has(id));
  // An empty selection falls back to the first habit, so the map opens with one selected. The
  // buttons toggle from this list rather than from picked, so the first click builds on what is
  // shown. Without habits it stays empty.
  const chosen = existing.length > 0 ? existing : habits.slice(0, 1).map(({ id }) => id);
  const days = daysOfRange(range, new Date()).map((date) => ({
    date,
    done: doneByDay.get(toDayKey(date))?.filter((mark) => chosen.includes(mark.calendar_id)) ?? [],
  }));
  // A day counts once as soon as one chosen habit was done, not only when all were. Two marks on
  // the same day still add 1, so 6 such days out of 30 give 20 percent.
  const completed = days.filter(({ done }) => done.length > 0).length;

  return (
    <section className="control-card space-y-4 p-4">
      <h2 className="text-sm">
        <b>{completed}</b> {t('common.of')} <b>{days.length}</b>{' '}
        {t('calendarInsights.daysCompleted', { percent: percentOf(completed, days.length) })}
      </h2>
      <div>
        <p className="mb-1.5 flex flex-wrap justify-between gap-x-3 text-xs text-on-surface-variant">
          <span>{t('calendarInsights.habitFilter')}</span>
          <span>{t('calendarInsights.habitsChosen', { n: chosen.length })}</span>
        </p>
        <div className="scroll-row gap-2 lg:flex-wrap">
          {habits.map(({ id, name }) => (
            <button
              key={id}
              type="button"
              aria-pressed={chosen.includes(id)}
              onClick={() => setPicked(toggleHabit(chosen, id))}
              className="flex min-h-11 max-w-full shrink-0 items-center gap-2 rounded-full border border-outline-variant px-3 text-sm font-medium -outline-offset-2 transition-colors aria-pressed:border-primary aria-pressed:bg-primary/15 pointer-fine:min-h-9"
            >
              <span className={`size-2.5 shrink-0 rounded-full ${colors.get(id)}`} />
              <span className="truncate">{name}</span>
            </button>
          ))}
        </div>
      </div>
      <OptionPicker
        variant="segments"
        ariaLabel={t('calendarInsights.range')}
        value={range}
        onChange={setRange}
        options={HEATMAP_RANGES.map((value) => ({
          value,
          label: t(`calendarInsights.ranges.${value}`),
        }))}
      />
      <div className="relative grid grid-cols-[repeat(auto-fill,minmax(2rem,1fr))] gap-1">
        {days.map((day) => (
          <Square key={day.date.getTime()} {...day} colors={colors} />
        ))}
      </div>
    </section>
  );
}

interface SquareProps {
  date: Date;
  done: CalendarEntry[];
  colors: Map<string, string>;
}

function Square({ date, done, colors }: SquareProps) {
  const { t, language } = useTranslation();
  // The first mark fills the square and the others become dots in the corner: three marks give one
  // fill and two dots.
  const [first, ...others] = done;
  const day = formatDisplayDate(toDayKey(date), language);
  const names = done.map((mark) => mark.calendar).join(', ');
  // This span is deliberately left unpositioned: the hover bubble is placed against the relative
  // grid, so it appears centred above the whole map. Adding relative here would confine it to the
  // width of one square.
  return (
    <span role="img" title={`${day}: ${names || t('calendarInsights.noMark')}`} className="group">
      <span
        className={`relative flex aspect-square items-center justify-center rounded-lg text-xs font-medium tabular-nums ${first ? colors.get(first.calendar_id) : 'bg-surface-container text-on-surface-variant'}`}
      >
        {date.getDate()}
        <span className="absolute top-0.5 right-0.5 flex gap-0.5">
          {others.map(({ id, calendar_id }) => (
            <span
              key={id}
              className={`size-1.5 rounded-full ring-1 ring-white ${colors.get(calendar_id)}`}
            />
          ))}
        </span>
      </span>
      <span className="pointer-events-none absolute inset-x-0 bottom-full z-10 mx-auto mb-1 hidden w-fit rounded-lg bg-inverse-surface px-2 py-1 text-xs text-inverse-on-surface group-hover:block">
        {day}: {names ? `✅ ${names}` : t('calendarInsights.pending')}
      </span>
    </span>
  );
}
