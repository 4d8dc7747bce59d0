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
 * For how many milliseconds queued deletions can still be undone. They aren't sent before: once a row is
 * deleted, an undo can only restore this device's copy, which may lack what other devices have changed.
 */
export function undoTimeLeft(...writes: OfflineOperation[]): number {
  const times = writes.map((write) => {
    const { table, method, createdAt, underway } = write;
    if (method !== 'delete' || !UNDOABLE_TABLES.has(table) || !getTargetId(write)) return 0;
    const age = Date.now() - Date.parse(createdAt);
    // If the page was still sending the deletion, its toast came only when the page gave up waiting.
    const time = UNDO_MS + MARGIN_MS + (underway ? PATIENCE_MS : 0);
    // The device's clock may have been put back.
    return age < 0 ? 0 : time - age;
  });
  return Math.max(0, ...times);
}
