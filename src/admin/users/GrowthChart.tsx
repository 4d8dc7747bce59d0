/*
 * Draws the running total of users as a smooth curve with a grid, a few date labels and a dot.
 * Heights are turned into percentages of a 100 by 100 box that the SVG stretches to fit, while dot
 * and labels are HTML placed by the same percentages, so they keep their shape. Pointing at the
 * chart stores the index of the nearest point, which moves the dot and opens its label; otherwise
 * the dot rests on the last point.
 */
import { memo, type PointerEvent, useId, useState } from 'react';
import { useTranslation } from '@/core/texts';
import type { GrowthPoint } from '../rules/users';

/**
 * From the top down, as the numbers are listed. The four gaps are also built into `gridStep`,
 * `yOf` and the 25 units between the lines, so they must change together.
 */
const GRID = [4, 3, 2, 1, 0];
/**
 * Labels are counted back from the last point, which therefore has one. With 30 points every 8th
 * is named: indexes 29, 21, 13 and 5.
 */
const MOST_LABELS = 4;

/** A round number of users between two grid lines. */
function gridStep(highest: number) {
  // The power of ten at or below a quarter of the highest total, but at least 1, so that steps are
  // whole numbers. For 370 a quarter is 92.5, the unit 10 and the step 100; for 3 the step is 1.
  const unit = 10 ** Math.max(0, Math.floor(Math.log10(highest / 4)));
  return Math.ceil(highest / 4 / unit) * unit;
}

/** Through evenly spaced heights, in a box of 100 by 100. These tangents never overshoot a point. */
function smoothPath(ys: number[]) {
  // A third of the width between two points, where Bézier control points sit. Needs two heights or
  // more.
  const third = 100 / (ys.length - 1) / 3;
  const rises = ys.slice(1).map((y, at) => y - (ys[at] ?? y));
  const tangent = (at: number) => {
    const before = rises[at - 1] ?? rises[at] ?? 0;
    const after = rises[at] ?? before;
    // The harmonic mean of the rises on both sides, over 3 to match the control point's distance:
    // rises of 10 and 30 give 15, then 5. A flat side gives 0, and two flat sides give NaN, which
    // becomes 0. This relies on rises that do not change sign, as in a running total.
    return (2 * before * after) / (before + after) / 3 || 0;
  };
  const curves = ys.slice(1).map((y, at) => {
    const x = at * third * 3;
    const from = (ys[at] ?? y) + tangent(at);
    return `C${x + third},${from} ${x + 2 * third},${y - tangent(at + 1)} ${x + 3 * third},${y}`;
  });
  return `M0,${ys[0]} ${curves.join(' ')}`;
}

export const GrowthChart = memo(function GrowthChart({ points }: { points: GrowthPoint[] }) {
  const { t } = useTranslation();
  // The gradient is found by id across the whole page, so each chart needs its own.
  const fade = useId();
  const [pointed, setPointed] = useState<number>();
  const [first] = points;
  const last = points.at(-1);
  if (!first || !last) {
    return <p className="py-12 text-center text-sm">{t('adminPage.users.noGrowth')}</p>;
  }

  // Takes the last total as the highest, which holds while totals never fall.
  const step = gridStep(last.Total);
  const gaps = points.length - 1;
  const xOf = (at: number) => (gaps ? (at / gaps) * 100 : 50);
  // SVG heights grow downwards: with a step of 10, a total of 30 lies at 25.
  const yOf = ({ Total }: GrowthPoint) => 100 - (Total / step / 4) * 100;
  // A single point is doubled into a flat line, with its dot in the middle.
  const curve = smoothPath((gaps ? points : [first, first]).map(yOf));
  const marked = pointed ?? gaps;
  const mark = points[marked] ?? last;
  // From the left edge of the box at 0 % to its right edge at 100 %, so that nothing sticks out.
  const along = (at: number) => ({ left: `${xOf(at)}%`, translate: `-${xOf(at)}%` });

  function point({ clientX, currentTarget }: PointerEvent) {
    const { left, width } = currentTarget.getBoundingClientRect();
    // A touch can move on outside the box, hence the clamp. With 7 points and a width of 300, 130
    // gives 2.6 and picks index 3.
    setPointed(Math.min(gaps, Math.max(0, Math.round(((clientX - left) / width) * gaps))));
  }

  return (
    <div
      role="img"
      aria-label={t('adminPage.users.chart', {
        first: first.Total,
        from: first.name,
        last: last.Total,
        to: last.name,
      })}
      className="flex gap-2 pb-[1.5rem] text-[length:min(0.75rem,3.5vw)] text-on-surface-variant tabular-nums"
    >
      <div className="-my-2 flex flex-col justify-between text-right">
        {GRID.map((line) => (
          <span key={line}>{line * step}</span>
        ))}
      </div>
      <div
        className="relative h-36 flex-1 touch-pan-y"
        onPointerDown={point}
        onPointerMove={point}
        onPointerLeave={() => setPointed(undefined)}
      >
        <svg
          aria-hidden="true"
          viewBox="0 0 100 100"
          preserveAspectRatio="none"
          className="size-full overflow-visible text-success"
        >
          <linearGradient id={fade} x2="0" y2="1">
            <stop stopColor="currentColor" stopOpacity={0.3} />
            <stop offset={1} stopColor="currentColor" stopOpacity={0} />
          </linearGradient>
          <path
            d={GRID.map((line) => `M0,${line * 25}H100`).join('')}
            strokeDasharray="4 4"
            vectorEffect="non-scaling-stroke"
            className="stroke-outline-variant"
          />
          <path d={`${curve}V100H0Z`} fill={`url(#${fade})`} />
          <path
            d={curve}
            fill="none"
            stroke="currentColor"
            strokeWidth={2.5}
            vectorEffect="non-scaling-stroke"
          />
        </svg>
        <span
          style={{ left: `${xOf(marked)}%`, top: `${yOf(mark)}%` }}
          className="absolute size-3 -translate-1/2 rounded-full border-2 border-surface bg-success"
        />
        {pointed !== undefined && (
          <span
            style={{ ...along(marked), bottom: `calc(${100 - yOf(mark)}% + 0.75rem)` }}
            className="pointer-events-none absolute rounded-lg bg-inverse-surface px-2 py-1 whitespace-nowrap text-inverse-on-surface"
          >
            {mark.name} · Total: {mark.Total}
          </span>
        )}
        {points.map(
          ({ name }, at) =>
            (gaps - at) % Math.ceil(points.length / MOST_LABELS) === 0 && (
              <span
                key={name}
                style={along(at)}
                className="absolute top-full mt-2 whitespace-nowrap"
              >
                {name}
              </span>
            ),
        )}
      </div>
    </div>
  );
});
