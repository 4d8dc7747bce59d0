/*
 * Plots the logs of one exercise as two lines, the estimate solid and the lifted weight dashed.
 * `chartPoints` turns the logs into coordinates, and the component draws them and adds captions.
 * The first and last points supply the date range, and the last one also the latest figures, so
 * the points have to run from oldest to newest. Without points a note appears instead.
 */
import { formatDayAndMonth, formatDisplayDate } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { readFormula } from '../data/preferences';
import { Note } from '../page/parts';
import { type ChartLog, chartPoints } from '../rules/oneRepMax';

interface OneRmProgressChartProps {
  logs: readonly ChartLog[];
  exerciseName: string;
}

export function OneRmProgressChart({ logs, exerciseName }: OneRmProgressChartProps) {
  const { t, language } = useTranslation();
  const points = chartPoints(logs, readFormula());
  // With a single log both are the same point, and the range names its date twice.
  const [first, last] = [points[0], points.at(-1)];
  // Covers the empty list, and lets the code below use both points without further checks.
  if (!first || !last) return <Note icon="show_chart">{t('fitnessPage.oneRm.noPoints')}</Note>;

  // A log with `completedAt` is dated by that moment, as day and month; the others fall back on
  // their `date`. The spoken description and the range below the chart both use this, so they name
  // a day alike.
  const dateOf = ({ completedAt, date }: ChartLog) =>
    completedAt
      ? formatDayAndMonth(new Date(completedAt), language)
      : formatDisplayDate(date, language);
  // Joins the points into the form a polyline expects: (25, 90) and (295, 40) become `25,90
  // 295,40`. Both lines share their x values, and `y` picks the height.
  const line = (y: 'estimateY' | 'weightY') =>
    points.map((point) => `${point.x},${point[y]}`).join(' ');

  // The grid has fixed coordinates, x 25 to 295 with lines at y 25, 70 and 115, so changing it or
  // the view box means checking `chartPoints` too. The dots use x as their React key, which
  // requires a different x for each point.
  return (
    <figure className="rounded-2xl bg-surface-container p-4">
      <figcaption className="flex flex-wrap justify-between gap-x-3">
        <span className="min-w-0 flex-1 basis-28">
          <span className="block text-sm font-semibold">{t('fitnessPage.oneRm.chartTitle')}</span>
          <span className="text-xs text-on-surface-variant">{exerciseName}</span>
        </span>
        <span className="shrink-0 text-right">
          <span className="block font-bold text-primary tabular-nums">{last.estimate} kg</span>
          <span className="text-xs text-on-surface-variant">{t('fitnessPage.oneRm.latest')}</span>
        </span>
      </figcaption>
      <svg
        viewBox="0 0 320 140"
        role="img"
        aria-label={points.map(({ log, estimate }) => `${dateOf(log)}: ${estimate} kg`).join(', ')}
        className="w-full"
        fill="none"
      >
        <path d="M25 25H295M25 70H295" strokeDasharray="3 3" className="stroke-outline-variant" />
        <path d="M25 115H295" className="stroke-outline-variant" />
        <polyline
          points={line('weightY')}
          strokeWidth={1.5}
          strokeDasharray="4 4"
          className="stroke-on-surface-variant"
        />
        <polyline
          points={line('estimateY')}
          strokeWidth={2.5}
          strokeLinecap="round"
          strokeLinejoin="round"
          className="stroke-primary"
        />
        {points.map(({ x, estimateY }) => (
          <circle key={x} cx={x} cy={estimateY} r={4} className="fill-primary" />
        ))}
      </svg>
      <div className="flex flex-wrap items-center gap-x-4 gap-y-1 text-xs text-on-surface-variant">
        <span className="flex items-center gap-1.5">
          <span className="size-2 rounded-full bg-primary" />
          {t('fitnessPage.oneRm.legendEstimate')}
        </span>
        <span className="flex items-center gap-1.5">
          <span className="w-3 border-t-2 border-dashed border-current" />
          {t('fitnessPage.oneRm.legendWeight', { weight: last.weight })}
        </span>
        <span className="ml-auto">
          {dateOf(first.log)} - {dateOf(last.log)}
        </span>
      </div>
    </figure>
  );
}
