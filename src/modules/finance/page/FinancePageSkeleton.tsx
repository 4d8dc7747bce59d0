/*
 * Draws grey shapes in the outline of the finance page: two account cards, three buttons, four
 * filter chips, a bar chart, a search field and three rows. It takes no props and reads no data,
 * so it can be shown before anything has loaded.
 */
import { Block, Circle, Panel, SkeletonPage, times } from '@/ui/Skeleton';

/** Heights of the chart's bars, in per cent. */
const BARS = [40, 60, 25, 75, 45, 90, 50];

/**
 * The bar heights also serve as React keys, so the values in `BARS` must differ from one another;
 * a repeated 40 would give two siblings the same key.
 */
export function FinancePageSkeleton() {
  // Bars are sized as a share of their row, which fills what the two text lines leave of the
  // `h-64` panel. Without that fixed height the percentages would have nothing to resolve against.
  // The cards' `h-40` equals the minimum height of those in `AccountCards`.
  return (
    <SkeletonPage>
      <Block className="h-9 w-28 self-end rounded-full" />
      <div className="flex gap-4">
        {times(2, (at) => (
          <Panel key={at} className="flex h-40 w-70 flex-col justify-between p-4">
            <div className="flex justify-between">
              <div className="flex flex-col gap-2">
                <Block className="h-4 w-24" />
                <Block className="h-3 w-16" />
              </div>
              <Circle className="size-8" />
            </div>
            <Block className="h-7 w-4/5" />
          </Panel>
        ))}
      </div>
      <div className="flex flex-col gap-3 sm:flex-row">
        {times(3, (at) => (
          <Panel key={at} className="flex h-12 items-center justify-center gap-2 sm:flex-1">
            <Circle className="size-5" />
            <Block className="h-4 w-20" />
          </Panel>
        ))}
      </div>
      <div className="flex gap-2">
        {times(4, (at) => (
          <Block key={at} className="h-9 w-24 rounded-full" />
        ))}
      </div>
      <Panel className="flex h-64 flex-col gap-2 p-4">
        <Block className="h-4 w-32" />
        <Block className="h-3 w-20" />
        <div className="flex min-h-0 flex-1 items-end gap-3 pt-3">
          {BARS.map((height) => (
            <div
              key={height}
              className="skeleton-block flex-1 rounded-b-none"
              style={{ height: `${height}%` }}
            />
          ))}
        </div>
      </Panel>
      <div className="flex flex-col gap-3">
        <Block className="h-5 w-40" />
        <Block className="h-12 w-full rounded-xl" />
        {times(3, (at) => (
          <Panel key={at} className="flex h-16 items-center gap-3 px-4">
            <Circle />
            <div className="flex flex-1 flex-col gap-2">
              <Block className="h-4 w-1/2" />
              <Block className="h-3 w-1/3" />
            </div>
            <Block className="h-4 w-16" />
          </Panel>
        ))}
      </div>
    </SkeletonPage>
  );
}
