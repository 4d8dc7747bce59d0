import type { Query } from '@tanstack/react-query';

type Change = (data: unknown, key: Query['queryKey']) => unknown;

/**
 * A query's data before its optimistic changes (`base`), and those changes. If a write fails, the others are
 * applied to `base` again, without the change of the failed write.
 */
interface History {
  base: unknown;
  fetchedAt: number;
  changes: Set<Change>;
  /** How many of the writes still wait for their answers. */
  unsettled: number;
}

const histories = new WeakMap<Query, History>();

/** The query's history, unless all its writes have their answers or the query was fetched again since. */
const presentHistory = (query: Query) => {
  const history = histories.get(query);
  const isPresent = history?.unsettled && history.fetchedAt === query.state.dataUpdatedAt;
  return isPresent ? history : undefined;
};

export function historyOf(query: Query): History {
  const { data: base, dataUpdatedAt: fetchedAt } = query.state;
  const begun: History = { base, fetchedAt, changes: new Set(), unsettled: 0 };
  const history = presentHistory(query) ?? begun;
  histories.set(query, history);
  return history;
}

/** Whether the query shows an optimistic change that the server hasn't confirmed. */
export const isUnsettled = (query: Query) => presentHistory(query) !== undefined;

/** The query's data; while it shows unconfirmed optimistic changes, the data from before them. */
export function settledData(query: Query): unknown {
  const history = presentHistory(query);
  return history ? history.base : query.state.data;
}
