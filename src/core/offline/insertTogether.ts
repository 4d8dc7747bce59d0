import { refresh } from '../data';
import { db } from '../data/database';
import { must, type TableName } from '../data/request';
import { sendTogether } from '.';
import { namedRowIds, newOperation, type Row } from './operation';
import { ROWS_AT_ONCE } from './replay';

export interface RowsOfTable {
  table: TableName;
  rows: (Row & { id: string })[];
}

/**
 * Stores rows that take several requests, parents first. All of them arrive, even if the page is closed or the
 * connection is lost. If the database refuses any, the others are removed again, and this throws.
 */
export async function insertTogether(userId: string, inserts: RowsOfTable[]): Promise<void> {
  const operations = inserts.map(({ table, rows }) => {
    const payload = rows.map((row) => ({ ...row, user_id: userId }));
    const answer = { select: null, single: false, maybeSingle: false };
    return newOperation({ table, method: 'insert', payload, filters: [], ...answer }, userId);
  });
  const refused = await sendTogether(userId, operations);
  if (refused.length === 0) return;
  for (const operation of operations.toReversed()) {
    if (refused.includes(operation.id)) continue;
    const ids = namedRowIds(operation) as string[];
    for (let from = 0; from < ids.length; from += ROWS_AT_ONCE) {
      const request = db.from(operation.table as TableName).delete();
      await must(request.in('id', ids.slice(from, from + ROWS_AT_ONCE))).catch((error) =>
        console.error('An inserted row could not be taken back:', error),
      );
    }
  }
  refresh(inserts.map(({ table }) => table));
  throw new Error('The database has refused some of the rows');
}
