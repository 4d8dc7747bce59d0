/*
 * Draws grey shapes in place of the dashboard while its calendar loads. From top to bottom they
 * stand for the app bar, the heading, a row of days, the focus card, the agenda and a grid of
 * cards. It takes no props and reads no data, so it can be shown at once.
 */
import { Block, Circle, Panel, SkeletonPage, times } from '@/ui/Skeleton';

/**
 * The counts (five days, two agenda rows, four cards) are only for looks and don't depend on what
 * will be loaded. The index is enough as a key because these shapes are never reordered. When the
 * layout of the dashboard changes, change this one too, or the page will jump as it appears.
 */
export function DashboardPageSkeleton() {
  return (
    <SkeletonPage
      barStart={
        <>
          <Circle />
          <div className="flex flex-col gap-1.5">
            <Block className="h-3 w-16" />
            <Block className="h-4 w-24" />
          </div>
        </>
      }
      barEnd={
        <>
          <Circle />
          <Circle />
        </>
      }
    >
      <div className="flex items-center justify-between">
        <Block className="h-6 w-40" />
        <Block className="h-4 w-16" />
      </div>
      <div className="flex gap-3">
        {times(5, (at) => (
          <Block key={at} className="h-16 w-14 rounded-2xl" />
        ))}
      </div>
      <Panel className="flex h-28 flex-col justify-center gap-3 px-4">
        <Block className="h-4 w-1/3" />
        <Block className="h-4 w-2/3" />
      </Panel>
      <div className="flex flex-col gap-3">
        <div className="flex items-center gap-2">
          <Circle className="size-5" />
          <Block className="h-5 w-36" />
        </div>
        {times(2, (at) => (
          <div key={at} className="flex items-center gap-3">
            <Block className="h-3 w-10" />
            <Circle className="size-2.5" />
            <Panel className="h-16 flex-1" />
          </div>
        ))}
      </div>
      <div className="flex flex-col gap-3">
        <Block className="h-5 w-32" />
        <div className="grid grid-cols-2 gap-3">
          {times(4, (at) => (
            <Panel key={at} className="flex h-24 flex-col justify-between p-3">
              <div className="flex justify-between">
                <Circle className="size-8" />
                <Block className="size-5" />
              </div>
              <Block className="h-4 w-2/3" />
            </Panel>
          ))}
        </div>
      </div>
    </SkeletonPage>
  );
}
