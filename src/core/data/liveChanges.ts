import { focusManager, type Query } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useOfflineStore } from '../offline';
import { pause } from '../within';
import { replaceCachedRows } from './cachedRows';
import { db } from './database';
import type { Row } from './database.types';
import { openFeed } from './feeds';
import { isUnsettled } from './histories';
import { pageId } from './pageId';
import { queryClient } from './queryClient';
import { dependsOn, listsRowsOf } from './queryTables';
import { must, type TableName } from './request';

declare global {
  interface WindowEventMap {
    /** Names the tables that other pages have changed, for data that isn't in a query: queries refetch anyway. */
    'changed-elsewhere': CustomEvent<readonly string[]>;
  }
}

type Change = Row<'app_changes'>;

/** A save may change several tables, and all are to be shown at once. */
const SETTLE_MS = 200;
/** After a longer absence everything is refetched, because the database keeps only the changes of a day. */
const LONGEST_ABSENCE_MS = 12 * 60 * 60 * 1000;
const PATIENCE_MS = 10_000;
/**
 * Each request for missed changes also asks for the last seconds before the former request, which may have missed
 * some: a change is dated before its transaction ends. Besides, the server counts back from the moment when a request
 * arrives, up to `PATIENCE_MS` late.
 */
const OVERLAP_MS = PATIENCE_MS + 5000;
const MOST_CHANGES = 500;
/** A shorter list is refetched as a whole. */
const LONG_LIST = 200;
/** If more rows have changed, lists are refetched as a whole. */
const MOST_ROWS = 100;
const TICK_MS = 2000;

/** The page knows of every change before this moment. At first that is its own load: it reads its lists later. */
let knownUntil = Date.now() - performance.now();
let heard = new Set<string>();
const waiting: Change[] = [];
let isShowing = false;

/** Asks for the changes made while the page was asleep or had no connection. */
async function catchUp() {
  const now = Date.now();
  const absence = now - knownUntil;
  const changes = await must(
    db
      .rpc('changes_elsewhere', { p_seconds: absence / 1000 })
      .limit(MOST_CHANGES)
      .abortSignal(AbortSignal.timeout(PATIENCE_MS)),
  );
  const isClockSetBack = absence < 0;
  if (isClockSetBack || absence > LONGEST_ABSENCE_MS || changes.length === MOST_CHANGES) {
    void queryClient.invalidateQueries({ predicate: ({ meta }) => meta?.tables !== undefined });
    tell(['app_user_preferences']);
  } else {
    take(changes.filter(({ id }) => !heard.has(id)));
  }
  knownUntil = now - OVERLAP_MS;
  heard = new Set(changes.map(({ id }) => id));
}

function take(changes: Change[]) {
  for (const { id } of changes) heard.add(id);
  waiting.push(...changes);
  if (!isShowing) void showWaiting();
}

/** Shows what has arrived, then what arrived meanwhile: an import on another device goes on for a while. */
async function showWaiting() {
  isShowing = true;
  while (waiting.length > 0) {
    await pause(SETTLE_MS);
    await show(waiting.splice(0)).catch(warn);
  }
  isShowing = false;
}

async function show(changes: Change[]) {
  const tables = [...new Set(changes.map(({ table_name }) => table_name))];
  const areShown = await Promise.all(
    tables.map((table) =>
      showRows(
        table as TableName,
        changes.filter(({ table_name }) => table_name === table),
      ),
    ),
  );
  const unread = tables.filter((_, place) => !areShown[place]);
  tell(tables);
  await queryClient.invalidateQueries({
    // An unsettled query refetches as soon as its own changes are stored.
    predicate: (query) => !isUnsettled(query) && unread.some((table) => dependsOn(query, table)),
  });
}

/**
 * If the cache has a long list of the table, reads only the changed rows and puts them into its lists. Returns
 * false if the queries of the table must be refetched instead.
 */
async function showRows(table: TableName, changes: Change[]): Promise<boolean> {
  const ids = [...new Set(changes.flatMap(({ row_ids }) => row_ids ?? []))];
  const areKnown = changes.every(({ row_ids }) => row_ids) && ids.length <= MOST_ROWS;
  const readsTable = (query: Query) => dependsOn(query, table);
  const queries = queryClient.getQueryCache().findAll({ predicate: readsTable });
  const lists = queries.filter((one) => listsRowsOf(one, table) && Array.isArray(one.state.data));
  const long = lists.find(({ state }) => (state.data as object[]).length > LONG_LIST);
  if (!areKnown || !long) return false;

  const request = must(db.from(table).select(long.meta?.columns).in('id', ids));
  const rows = (await request.catch(() => null)) as { id: string }[] | null;
  if (!rows) return false;
  const fits = ({ state }: Query) =>
    Object.keys((state.data as object[])[0] ?? {}).every((column) =>
      rows.every((row) => column in row),
    );
  // The server's rows would hide changes of this device that are still queued or under way.
  const areNewest = useOfflineStore.getState().pending === 0 && !queries.some(isUnsettled);
  if (!areNewest || !lists.every(fits)) return false;
  replaceCachedRows(table, ids, rows);
  return true;
}

const tell = (tables: readonly string[]) =>
  window.dispatchEvent(new CustomEvent('changed-elsewhere', { detail: tables }));

const warn = (error: unknown) =>
  console.warn('The changes of other devices could not be read:', error);

/** Shows what the user's other devices store: every query follows the tables that it reads. */
export function useLiveChanges(userId: string) {
  useEffect(() => {
    const look = () => {
      if (document.visibilityState === 'visible') catchUp().catch(warn);
    };
    const watched = {
      table: 'app_changes',
      event: 'INSERT',
      filter: `user_id=eq.${userId}`,
    } as const;
    const onChange = ({ new: row }: { new: object }) => {
      const change = row as Change;
      if (change.page !== pageId) take([change]);
    };
    const endings = [
      openFeed('changes', watched, onChange, look),
      focusManager.subscribe(look),
      useOfflineStore.subscribe(({ online }, before) => online && !before.online && look()),
      onWaking(look),
    ];
    return () => {
      for (const end of endings) end();
    };
  }, [userId]);
}

/**
 * Calls `wake` when a timer is late, because the device has slept. There may be no other sign: the page was visible
 * all the time, and the browser notices only much later that its connection is dead.
 */
function onWaking(wake: () => void) {
  let tickedAt = Date.now();
  const timer = setInterval(() => {
    const before = tickedAt;
    tickedAt = Date.now();
    if (tickedAt - before > 3 * TICK_MS) wake();
  }, TICK_MS);
  return () => clearInterval(timer);
}
