import { getTargetId, type OfflineOperation } from './operation';
import { PATIENCE_MS } from './writes';

/** How long the toast after a deletion offers to undo it. */
export const UNDO_MS = 7000;
const MARGIN_MS = 1000;

const UNDOABLE_TABLES: ReadonlySet<string> = new Set([
  'calendar_events',
  'recipes',
  'dev_projects',
]);

/**
 * For how many milliseconds queued deletions can still be undone. Until then they aren't sent: afterwards
 * an undo has only the copy on this device, without what other devices have changed meanwhile.
 */
export function undoTimeLeft(...writes: OfflineOperation[]): number {
  const times = writes.map((write) => {
    const { table, method, createdAt, underway } = write;
    if (method !== 'delete' || !UNDOABLE_TABLES.has(table) || !getTargetId(write)) return 0;
    const age = Date.now() - Date.parse(createdAt);
    // The toast of a write that its page was still sending may come as late as that page gives up.
    const time = UNDO_MS + MARGIN_MS + (underway ? PATIENCE_MS : 0);
    // The device's clock may have been put back.
    return age < 0 ? 0 : time - age;
  });
  return Math.max(0, ...times);
}
