import { db } from '../data/database';
import { must } from '../data/request';
import { markSeen } from './operation';

interface Version {
  id: string;
  updated_at?: string | null;
}

/**
 * For a deletion that can be undone. Only a version of which the device has a copy is deleted, so that the
 * copy lacks nothing even when the answer is lost. Returns the row if it was newer than the one seen.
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
