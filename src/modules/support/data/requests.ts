import type { QueryKey } from '@tanstack/react-query';
import { useRef } from 'react';
import { must, queryClient } from '@/core/data';
import { db } from '@/core/data/database';
import type { Insert, Row } from '@/core/data/database.types';

/** Nothing of support is queued: a request that hangs must fail, so that it can be sent again. */
export const deadline = () => AbortSignal.timeout(15_000);

/** Inserts a row, or finds it stored by an attempt whose answer was lost. */
export async function insertOrFind<Table extends 'support_chats' | 'support_messages'>(
  table: Table,
  row: Insert<Table> & { id: string },
) {
  // The client can't type a query on a generic table.
  const from = () => db.from(table as 'support_chats');
  try {
    const insert = from().insert(row as Insert<'support_chats'>);
    return (await must(insert.select().abortSignal(deadline()).single())) as Row<Table>;
  } catch (error) {
    const read = from().select().eq('id', row.id).retry(false);
    const { data } = await read.abortSignal(AbortSignal.timeout(5000)).maybeSingle();
    if (data) return data as Row<Table>;
    throw error;
  }
}

/**
 * Runs a write with a value made for it, such as the new row's id. Sending the same content again after
 * a failure gets the same value, by which the server tells a retry from a new row.
 */
export function useAttempt<Value>(make: () => Value) {
  const failed = useRef<{ key: string; value: Value }>(undefined);
  return async <Result>(content: unknown, write: (value: Value) => Promise<Result>) => {
    const key = JSON.stringify(content);
    if (failed.current?.key !== key) failed.current = { key, value: make() };
    const result = await write(failed.current.value);
    failed.current = undefined;
    return result;
  };
}

/** A plain refetch would join a first read that is under way, which may be older than the change. */
export async function readAgain(queryKey: QueryKey) {
  if (queryClient.isFetching({ queryKey })) {
    await queryClient.refetchQueries({ queryKey }, { cancelRefetch: false });
  }
  await queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false });
}
