/*
 * Draws a placeholder in the shape of the calendar page: a bar of three segments, a strip of seven
 * days and six rows of a day. Rows 1 and 3, counted from 0, hold a card with two lines and the
 * others a thin rule. It takes no props and keeps no state.
 */
import { Block, Panel, SkeletonPage, times } from '@/ui/Skeleton';

export function CalendarPageSkeleton() {
  return (
    <SkeletonPage>
      <div className="flex gap-1 rounded-2xl bg-surface-container p-1">
        {times(3, (at) => (
          <Block key={at} className="h-9 flex-1 rounded-xl" />
        ))}
      </div>
      <div className="flex justify-between gap-2">
        {times(7, (at) => (
          <Block key={at} className="h-16 w-12 shrink rounded-2xl" />
        ))}
      </div>
      <div className="flex flex-col">
        {times(6, (at) => (
          <div key={at} className="flex min-h-16 gap-4 py-2">
            <div className="flex w-10 flex-col gap-1.5">
              <Block className="h-3 w-10" />
              <Block className="h-2.5 w-6" />
            </div>
            {at === 1 || at === 3 ? (
              <Panel className="flex h-16 flex-1 flex-col justify-center gap-2 border-l-4 border-l-primary/40 px-4">
                <Block className="h-4 w-1/2" />
                <Block className="h-3 w-1/3" />
              </Panel>
            ) : (
              <div className="mt-1.5 h-px flex-1 bg-outline-variant/60" />
            )}
          </div>
        ))}
      </div>
    </SkeletonPage>
  );
}
