import { db } from '../data/database';
import { must } from '../data/request';
import { markSeen } from './operation';

interface Version {
  id: string;
  updated_at?: string | null;
}

/**
 * Deletes a row so that an undo can restore it whole. If another device has changed the row, its new version
 * is first copied from the server, because the answer to the deletion may get lost. Returns the latest copy
 * from the server, or null when the caller's own copy is the latest.
 */
export async function deleteSeen<Row extends Version>(
  table: 'calendar_events' | 'recipes',
  seen: Version,
  columns = '*',
): Promise<Row | null> {
  let copy: Row | null = null;
  for (;;) {
    const { id, updated_at } = copy ?? seen;
    const request = db.from(table).delete(markSeen({}, { updated_at })).eq('id', id);
    // A queued deletion returns no list.
    const deleted = (await must(request.select(columns))) as unknown as Row[] | null;
    if (deleted?.length !== 0) return deleted?.[0] ?? copy;
    const stored = await must(db.from(table).select(columns).eq('id', id).maybeSingle());
    if (!stored) return copy;
    copy = stored as unknown as Row;
  }
}
