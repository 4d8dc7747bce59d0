import type { CalendarEntry } from './entry';

/** One pixel per minute, so minutes and pixels are the same numbers below. */
export const HOUR_HEIGHT_PX = 60;
const MIN_HEIGHT_PX = 28;

type Timed = Pick<CalendarEntry, 'startMinute' | 'endMinute'>;

export interface WeekBlock<Entry = CalendarEntry> {
  entry: Entry;
  top: number;
  height: number;
}

function eventGridPosition({ startMinute: start, endMinute: end }: Timed) {
  const hasEnd = start !== undefined && end !== undefined && end > start;
  return {
    top: start ?? 0,
    height: hasEnd ? Math.max(end - start, MIN_HEIGHT_PX) : HOUR_HEIGHT_PX,
  };
}

/** A column is too narrow for two blocks, so overlapping ones share their span from top to bottom. */
export function layoutOverlappingEvents<Entry extends Timed>(
  entries: readonly Entry[],
): WeekBlock<Entry>[] {
  const blocks = entries
    .map((entry) => ({ entry, ...eventGridPosition(entry) }))
    .sort((one, other) => one.top - other.top || other.height - one.height);

  const clusters: { start: number; end: number; members: Entry[] }[] = [];
  for (const { entry, top, height } of blocks) {
    const last = clusters.at(-1);
    if (last && last.end > top) {
      last.members.push(entry);
      last.end = Math.max(last.end, top + height);
    } else clusters.push({ start: top, end: top + height, members: [entry] });
  }

  return clusters.flatMap(({ start, end, members }) => {
    const height = Math.max((end - start) / members.length, MIN_HEIGHT_PX);
    return members.map((entry, index) => ({ entry, top: start + index * height, height }));
  });
}
