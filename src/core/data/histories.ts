import type { Query } from '@tanstack/react-query';

type Change = (data: unknown, key: Query['queryKey']) => unknown;

/** A query's data before its optimistic changes, so that one can be undone without the others. */
interface History {
  base: unknown;
  fetchedAt: number;
  changes: Set<Change>;
  unsettled: number;
}

const histories = new WeakMap<Query, History>();

/** The history of the data that the query holds now, while any change to it is unsettled. */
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

/** The query's data without the optimistic changes that the server hasn't confirmed. */
export function settledData(query: Query): unknown {
  const history = presentHistory(query);
  return history ? history.base : query.state.data;
}
