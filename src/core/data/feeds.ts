import type { RealtimePostgresChangesPayload } from '@supabase/realtime-js';
import { type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { getCurrentUserId, NOBODY } from '../auth/session';
import { whenPageIdle } from '../platform/idle';

type Row = Record<string, unknown>;
export type Change = RealtimePostgresChangesPayload<Row>;

export interface Watched {
  table: string;
  /** Such as `key=eq.maintenance_mode`. */
  filter?: string;
  event?: 'INSERT' | 'UPDATE' | 'DELETE';
}

/** Somebody who only passes by needs no live channel. */
const VISITOR_STAYS_MS = 5000;

async function loadChannel() {
  await whenPageIdle();
  if (getCurrentUserId() === NOBODY) {
    await new Promise((resolve) => setTimeout(resolve, VISITOR_STAYS_MS));
  }
  return import('./realtime');
}

/**
 * Listens to changes of tables and returns what closes the feed. The client hands back an existing
 * channel of the same name, which can't take listeners any more: hence the ending of its own.
 */
export function openFeed(
  name: string,
  watched: Watched | readonly Watched[],
  onChange: (change: Change) => void,
): () => void {
  const ending = Math.random().toString(36).slice(2, 8).padEnd(6, '0');
  const uniqueName = `${name}_${Date.now()}_${ending}`;
  let isClosed = false;
  let close = () => {};
  loadChannel().then(
    ({ realtime }) => {
      if (isClosed) return;
      const channel = realtime.channel(uniqueName);
      for (const { table, filter, event } of [watched].flat() as Watched[]) {
        const scope = { schema: 'public', table, ...(filter && { filter }) };
        // The client's types want the kind of event as a constant.
        channel.on('postgres_changes', { ...scope, event: (event ?? '*') as '*' }, onChange);
      }
      channel.subscribe();
      close = () => void realtime.removeChannel(channel);
    },
    (error) => console.warn(`No live changes for ${name}:`, error),
  );
  return () => {
    isClosed = true;
    close();
  };
}

/** While the caller is shown, every change of the table marks the query as stale; no table, no feed. */
export function useRealtimeInvalidation(table: string | undefined, queryKey: QueryKey) {
  const queries = useQueryClient();
  const key = JSON.stringify(queryKey);
  useEffect(() => {
    if (!table) return undefined;
    return openFeed(`rt_${table}`, { table }, () => {
      void queries.invalidateQueries({ queryKey: JSON.parse(key) });
    });
  }, [queries, table, key]);
}
