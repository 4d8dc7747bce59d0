import { markSeen } from '../offline/operation';
import { db } from './database';
import type { Insert, Row, Update } from './database.types';
import { refresh } from './queries';
import { allRows, isDuplicateRow, isMissingRow, must, type TableName } from './request';

export type NewRow<Table extends TableName> = Omit<Insert<Table>, 'user_id'>;

/** Names the row that an update is for. */
export interface RowVersion {
  id: string;
  /**
   * The row as the user saw it, by default the cached row. If another device has changed since then what
   * the update would replace, the user is asked first.
   */
  seen?: object;
}

export type RowEdit<Table extends TableName> = RowVersion &
  Omit<Update<Table>, 'id' | 'user_id' | 'updated_at'>;

interface Settings<Table extends TableName> {
  /** The columns that `list` and the writes return, if not `*`. `Result` must then be the type of such a row. */
  columns?: string;
  /** The owner's column, if not `user_id`; null where only row-level security decides. */
  owner?: (keyof Row<Table> & string) | null;
}

type SettingsArgument<Table extends TableName> = 'user_id' extends keyof Row<Table>
  ? [settings?: Settings<Table>]
  : [settings: Settings<Table> & Required<Pick<Settings<Table>, 'owner'>>];

/**
 * Reads and writes one user's rows of a table; every method throws on failure. The user is an argument
 * so that a write of several steps can't continue under an account that signed in meanwhile.
 */
export function ownRows<Table extends TableName, Result = Row<Table>>(
  table: Table,
  ...[settings]: SettingsArgument<Table>
) {
  const { columns = '*', owner = 'user_id' }: { columns?: string; owner?: string | null } =
    settings ?? {};
  // biome-ignore lint/suspicious/noExplicitAny: the client can't type filters on a generic table
  type Untyped = any;
  const from = (): Untyped => db.from(table);
  const scoped = (query: Untyped, userId: string) => (owner ? query.eq(owner, userId) : query);
  const owned = (row: object, userId: string) => ({ ...row, ...(owner && { [owner]: userId }) });

  /** Returns a query, to which the caller adds filters before passing it to `must` or `allRows`. */
  const select = <Columns extends string = '*'>(userId: string, chosen?: Columns) => {
    const query = db.from(table).select(chosen);
    return scoped(query, userId) as typeof query;
  };
  type Query = ReturnType<typeof select<'*'>>;

  const insert = (userId: string, row: NewRow<Table>): Promise<Result> =>
    must(from().insert(owned(row, userId)).select(columns).single());

  const triedIds = new Set<string>();

  return {
    select,

    /** All rows, however many; `refine` adds filters and an order. */
    list(userId: string, refine?: (query: Query) => unknown): Promise<Result[]> {
      const query = scoped(from().select(columns), userId);
      return allRows(refine?.(query) ?? query);
    },

    insert,

    /**
     * For a form that gives its new row the same `id` at each press of Save. If an earlier press has stored
     * the row although the form was told of a failure, the row takes the present values.
     */
    async insertOnce(userId: string, row: NewRow<Table>): Promise<Result> {
      const { id, ...values } = row as { id?: string };
      if (!id) return insert(userId, row);
      const isFirstTry = !triedIds.has(id);
      triedIds.add(id);
      let duplicate: unknown;
      try {
        const inserted = await insert(userId, row);
        // A later insert may only have been queued, and the queue drops it if the row is stored already. So the
        // stored row is updated.
        if (isFirstTry) return inserted;
      } catch (error) {
        if (!isDuplicateRow(error)) throw error;
        duplicate = error;
      }
      const request = scoped(from().update(values).eq('id', id), userId);
      const stored = (await must(request.select(columns).maybeSingle())) as object | null;
      if (!stored) throw duplicate ?? new Error(`The new row of ${table} is gone`);
      // A queued update returns only what it changed.
      return { created_at: new Date().toISOString(), ...owned(row, userId), ...stored } as Result;
    },

    async insertMany(userId: string, rows: readonly NewRow<Table>[]): Promise<Result[]> {
      if (rows.length === 0) return [];
      const payload = rows.map((row) => owned(row, userId));
      return must(from().insert(payload).select(columns));
    },

    /** Never queued: it fails without a connection. */
    upsert: (userId: string, row: NewRow<Table>, onConflict?: string): Promise<Result> =>
      must(from().upsert(owned(row, userId), { onConflict }).select(columns).single()),

    /**
     * Pass only the changed columns; without any, nothing is sent. Throws if the row is gone. A queued
     * update returns only what it changed.
     */
    async update(userId: string, edit: RowEdit<Table>): Promise<Partial<Result> & { id: string }> {
      const { id, seen, ...changes } = edit;
      const given = Object.entries(changes).filter(([, value]) => value !== undefined);
      if (given.length === 0) return { id } as Partial<Result> & { id: string };
      const request = from().update(markSeen(Object.fromEntries(given), seen));
      try {
        return await must(scoped(request.eq('id', id), userId).select(columns).single());
      } catch (error) {
        // The row leaves the lists that still show it.
        if (isMissingRow(error)) refresh([table]);
        throw error;
      }
    },

    /** A row that is already gone is no error. */
    async remove(userId: string, id: string): Promise<void> {
      await must(scoped(from().delete().eq('id', id), userId));
    },

    /** Removes the rows with these values, such as the children of one parent. */
    async removeWhere(userId: string, values: Partial<Row<Table>>): Promise<void> {
      const filters = Object.entries(values);
      if (filters.length === 0) throw new Error('removeWhere needs at least one column');
      const request = filters.reduce(
        (query, [column, value]) => query[value === null ? 'is' : 'eq'](column, value),
        from().delete(),
      );
      await must(scoped(request, userId));
    },
  };
}
