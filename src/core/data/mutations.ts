import { type Query, type QueryKey, useMutation } from '@tanstack/react-query';
import { getCurrentUserId, NOBODY } from '../auth/session';
import { historyOf } from './histories';
import { type RefreshTarget, refresh } from './queries';
import { queryClient } from './queryClient';

type Change = (data: unknown, key: QueryKey) => unknown;

interface Patch {
  queryKey: QueryKey;
  change: Change;
}

type Declared<Data> = { queryFn?: (context: never) => Data | Promise<Data> };

/** An optimistic change to one query, such as `dayQuery(date)`. Given `dayQuery`, it applies to every date. */
export const patchQuery = <Data>(
  query: { queryKey: QueryKey } & (Declared<Data> | ((...args: never) => Declared<Data>)),
  change: (data: NoInfer<Data>, key: QueryKey) => NoInfer<Data>,
): Patch => ({ queryKey: query.queryKey, change: change as Change });

interface MutationOptions<Input> {
  /** The tables that the write changes, or the queries that show it. */
  refreshes?: readonly RefreshTarget[];
  /** Applied at once, and rolled back if the write fails. */
  optimistic?: (input: Input) => Patch[];
}

/** A write by the signed-in user. */
export function useUserMutation<Input = void, Result = unknown>(
  write: (userId: string, input: Input) => Promise<Result>,
  { refreshes = [], optimistic }: MutationOptions<NoInfer<Input>> = {},
) {
  return useMutation({
    mutationFn: async (input: Input) => {
      const userId = getCurrentUserId();
      if (userId === NOBODY) throw new Error('Not authenticated');
      return write(userId, input);
    },
    onMutate: (input) => optimistic?.(input).flatMap(applyPatch),
    onSettled: (_result, error, _input, settlers) => {
      for (const settle of settlers ?? []) settle(error !== null);
      if (!error) refresh(refreshes);
    },
  });
}

function applyPatch({ queryKey, change }: Patch) {
  const queries = queryClient.getQueryCache().findAll({ queryKey });
  return queries.filter(({ state }) => state.data !== undefined).map((one) => apply(one, change));
}

function apply(query: Query, patch: Change) {
  const { queryKey } = query;
  // A response that is under way would overwrite the change.
  void query.cancel({ revert: true });
  const { data, dataUpdatedAt: updatedAt } = query.state;
  const history = historyOf(query);
  // A new function, because two writes may pass the same `patch`, and the set would hold it only once.
  const change: Change = (...args) => patch(...args);
  queryClient.setQueryData(queryKey, change(data, queryKey), { updatedAt });
  history.changes.add(change);
  history.unsettled += 1;

  // Called when the write has its answer.
  return (hasFailed: boolean) => {
    history.unsettled -= 1;
    if (hasFailed && queryClient.getQueryState(queryKey)?.dataUpdatedAt === updatedAt) {
      history.changes.delete(change);
      const rest = [...history.changes].reduce((now, next) => next(now, queryKey), history.base);
      queryClient.setQueryData(queryKey, rest, { updatedAt });
    }
    if (history.unsettled === 0) refresh([{ queryKey }]);
  };
}
