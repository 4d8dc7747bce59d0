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

/** A visitor who leaves within this time never opens a socket. */
const VISITOR_STAYS_MS = 5000;

async function loadChannel() {
  await whenPageIdle();
  if (getCurrentUserId() === NOBODY) {
    await new Promise((resolve) => setTimeout(resolve, VISITOR_STAYS_MS));
  }
  const { realtime } = await import('./realtime');
  // The client doesn't wait for the user's token by itself: its first channel would join as a visitor's.
  await realtime.setAuth();
  return realtime;
}

/**
 * Subscribes to changes of tables and returns the function that unsubscribes. Changes made while the
 * socket is down are never delivered: refetch in `onJoin`, which runs on the first join and every rejoin.
 */
export function openFeed(
  name: string,
  watched: Watched | readonly Watched[],
  onChange: (change: Change) => void,
  onJoin?: () => void,
): () => void {
  // For a name in use the client returns the same channel, which takes no listeners once it is subscribed.
  const suffix = Math.random().toString(36).slice(2, 8).padEnd(6, '0');
  const uniqueName = `${name}_${Date.now()}_${suffix}`;
  let isClosed = false;
  let close = () => {};
  loadChannel().then(
    (realtime) => {
      if (isClosed) return;
      const channel = realtime.channel(uniqueName);
      for (const { table, filter, event } of [watched].flat() as Watched[]) {
        const scope = { schema: 'public', table, ...(filter && { filter }) };
        // The client's types want the kind of event as a constant.
        channel.on('postgres_changes', { ...scope, event: (event ?? '*') as '*' }, onChange);
      }
      channel.subscribe((status) => {
        if (status === 'SUBSCRIBED' && !isClosed) onJoin?.();
      });
      close = () => void realtime.removeChannel(channel);
    },
    (error) => console.warn(`No live changes for ${name}:`, error),
  );
  return () => {
    isClosed = true;
    close();
  };
}

/** Marks the query as stale on every change of the table and every (re)join, while mounted. */
export function useRealtimeInvalidation(table: string | undefined, queryKey: QueryKey) {
  const queries = useQueryClient();
  const key = JSON.stringify(queryKey);
  useEffect(() => {
    if (!table) return undefined;
    const invalidate = () => void queries.invalidateQueries({ queryKey: JSON.parse(key) });
    return openFeed(`rt_${table}`, { table }, invalidate, invalidate);
  }, [queries, table, key]);
}
