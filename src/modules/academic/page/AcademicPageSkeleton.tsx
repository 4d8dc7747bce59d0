/*
 * Draws a still outline of the academic page from placeholder shapes, with no state, data or text
 * of its own. From top to bottom it stands in for a header row, a heading with two semester cards,
 * a row of four equal blocks and three tall panels. The four blocks match the four entries of the
 * tab bar in AcademicTabs, so the two should change together if the layout is to stay in place.
 */
import { Block, Circle, Panel, SkeletonPage, times } from '@/ui/Skeleton';

export function AcademicPageSkeleton() {
  return (
    <SkeletonPage>
      <div className="flex items-center justify-between">
        <Block className="h-9 w-32 rounded-full" />
        <Circle />
      </div>
      <div className="flex flex-col gap-3">
        <div className="flex items-center justify-between">
          <Block className="h-4 w-24" />
          <Circle className="size-6" />
        </div>
        <div className="flex gap-3">
          {times(2, (at) => (
            <Panel key={at} className="flex h-25 w-45 flex-col justify-end gap-2 p-4">
              <Block className="h-4 w-3/4" />
              <Block className="h-3 w-1/2" />
            </Panel>
          ))}
        </div>
      </div>
      <div className="flex gap-2">
        {times(4, (at) => (
          <Block key={at} className="h-12 flex-1 rounded-xl" />
        ))}
      </div>
      <div className="flex flex-col gap-3">
        {times(3, (at) => (
          <Panel key={at} className="flex h-36 flex-col justify-between p-4">
            <div className="flex justify-between">
              <div className="flex flex-1 flex-col gap-2">
                <Block className="h-5 w-1/2" />
                <Block className="h-3 w-1/3" />
              </div>
              <Circle />
            </div>
            <Block className="h-3 w-full rounded-full" />
          </Panel>
        ))}
      </div>
    </SkeletonPage>
  );
}
