/*
 * Draws placeholder shapes: a row of four pills, a wide panel with a picture and text lines, a bar
 * and a grid of four cards. It takes no props and reads no data, so it can be shown before
 * anything has loaded.
 */
import { Block, Circle, Panel, SkeletonPage, times } from '@/ui/Skeleton';

/**
 * The position serves as the key, which is enough because these shapes are never reordered or
 * removed.
 */
export function RecipesPageSkeleton() {
  return (
    <SkeletonPage>
      <div className="flex justify-end gap-2">
        {times(4, (at) => (
          <Block key={at} className="h-9 w-20 shrink rounded-full" />
        ))}
      </div>
      <Panel className="flex h-44 overflow-hidden">
        <Block className="h-full w-28 rounded-none" />
        <div className="flex flex-1 flex-col justify-center gap-3 p-4">
          <Block className="h-4 w-1/3" />
          <Block className="h-5 w-4/5" />
          <Block className="h-3 w-2/3" />
          <Block className="mt-2 h-8 w-24 rounded-full" />
        </div>
      </Panel>
      <Block className="h-12 w-full rounded-xl" />
      <div className="grid grid-pairs gap-3">
        {times(4, (at) => (
          <Panel key={at} className="relative flex h-56 flex-col gap-3 overflow-hidden">
            <Block className="h-32 w-full rounded-none" />
            <Circle className="absolute top-2 right-2 size-8 bg-surface" />
            <Block className="mx-3 h-4 w-3/4" />
            <Block className="mx-3 h-3 w-1/2" />
          </Panel>
        ))}
      </div>
    </SkeletonPage>
  );
}
