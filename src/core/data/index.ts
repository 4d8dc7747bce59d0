import {
  QueryClient,
  type QueryKey,
  type UseQueryOptions,
  useMutation,
  useQuery,
} from '@tanstack/react-query';
import { getCurrentUserId, NOBODY } from '../auth/session';
import { cacheStore, isCacheOwner, setCacheOwner } from './cacheStore';

const MINUTE = 60_000;
export const CACHE_AGE_MS = 24 * 60 * MINUTE;

/** The hosted service cuts every answer at this many rows without saying so. */
const PAGE_ROWS = 1000;

export function shouldRetry(failures: number, error: Error): boolean {
  return failures < 2 && !error.message.toLowerCase().includes('failed to fetch');
}

export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      gcTime: CACHE_AGE_MS,
      staleTime: 5 * MINUTE,
      refetchOnWindowFocus: false,
      networkMode: 'offlineFirst',
      retry: shouldRetry,
    },
    // Writes made without a connection are queued below the hooks, so a hook never holds them back.
    mutations: { networkMode: 'always' },
    // A list whose last reading failed is still what the next start without a connection needs.
    dehydrate: { shouldDehydrateQuery: ({ state }) => state.data !== undefined },
  },
});

/** Empties the cache and its stored copy; to be awaited before a page load that ends a session. */
export async function emptyCache(nextUserId = getCurrentUserId()) {
  setCacheOwner(nextUserId);
  queryClient.clear();
  await cacheStore.removeClient();
}

/** No account ever sees rows that another one fetched. */
export async function bindCacheTo(userId: string) {
  if (!isCacheOwner(userId)) await emptyCache(userId);
}

interface Refusal {
  message: string;
  code?: string;
  details?: string | null;
  hint?: string | null;
}

/** The database's own words, with the code that tells one refusal from another. */
export class RequestError extends Error {
  readonly code: string;
  readonly status: number | undefined;

  constructor(refusal: Refusal, status?: number) {
    super(refusal.message, { cause: refusal });
    this.name = 'RequestError';
    this.code = refusal.code ?? '';
    this.status = status;
  }
}

interface Answer {
  data: unknown;
  error: Refusal | null;
  status?: number;
}

type DataOf<A> = A extends { error: null; data: infer Data } ? Data : never;

/** Raises when the answer carries an error, so that no screen reports success by accident. */
export async function must<A extends Answer>(request: PromiseLike<A>): Promise<DataOf<A>> {
  const { data, error, status } = await request;
  if (error) throw new RequestError(error, status);
  return data as DataOf<A>;
}

interface Pageable<A extends Answer> extends PromiseLike<A> {
  order(column: 'id'): unknown;
  range(from: number, to: number): PromiseLike<A>;
}

/**
 * Every row of a query, whatever their number; `id` as the last sort key keeps the pages apart. Each page
 * begins with the last row of the one before: if another row stands there, some have come or gone in the
 * meantime, and going on would count a row twice or leave one out.
 */
export async function allRows<A extends Answer>(query: Pageable<A>): Promise<DataOf<A>> {
  query.order('id');
  let rows: { id?: unknown }[] = [];
  for (;;) {
    const last = rows.at(-1);
    const from = last ? rows.length - 1 : 0;
    const page = (await must(query.range(from, from + PAGE_ROWS - 1))) as typeof rows;
    if (last && page[0]?.id !== last.id) {
      rows = [];
      continue;
    }
    rows.push(...page.slice(last ? 1 : 0));
    if (page.length < PAGE_ROWS) return rows as DataOf<A>;
  }
}

type QueryOptions<Data, Shown> = Pick<
  UseQueryOptions<Data, Error, Shown>,
  'enabled' | 'staleTime' | 'refetchInterval' | 'placeholderData' | 'select'
>;

/**
 * One keyed read of the signed-in user's data; it rests while nobody is signed in. Changes that wait
 * for a connection are laid over the cached list, whatever its filter and order: where these matter,
 * `select` applies them again. Give it a function that stays the same, and it runs once per answer.
 */
export function useUserQuery<Data, Shown = Data>(
  key: QueryKey,
  read: (userId: string) => Promise<Data>,
  options: QueryOptions<Data, Shown> = {},
) {
  const userId = getCurrentUserId();
  return useQuery<Data, Error, Shown>({
    ...options,
    queryKey: key,
    queryFn: () => read(userId),
    enabled: userId !== NOBODY && options.enabled !== false,
  });
}

interface MutationOptions<Input> {
  /** First elements of the query keys that show what was changed. */
  refreshes?: readonly string[];
  /** Shows the change before the answer, and takes it back when the write fails. */
  optimistic?: { key: QueryKey; change: (cached: never, input: Input) => unknown };
}

/** One write for the signed-in user; the lists named in `refreshes` are read again afterwards. */
export function useUserMutation<Input = void, Result = unknown>(
  write: (userId: string, input: Input) => Promise<Result>,
  { refreshes = [], optimistic }: MutationOptions<Input> = {},
) {
  return useMutation({
    mutationFn: async (input: Input) => {
      const userId = getCurrentUserId();
      if (userId === NOBODY) throw new Error('Not authenticated');
      return write(userId, input);
    },
    onMutate: async (input) => {
      if (!optimistic) return undefined;
      await queryClient.cancelQueries({ queryKey: optimistic.key });
      const before = queryClient.getQueriesData({ queryKey: optimistic.key });
      for (const [key, cached] of before) {
        if (cached !== undefined)
          queryClient.setQueryData(key, optimistic.change(cached as never, input));
      }
      return before;
    },
    onError: (_error, _input, before) => {
      for (const [key, cached] of before ?? []) queryClient.setQueryData(key, cached);
    },
    onSuccess: () => refresh(refreshes),
  });
}

/** Marks lists as stale; those on screen are read again, without anybody waiting for them. */
export function refresh(names: readonly string[]) {
  for (const name of names) void queryClient.invalidateQueries({ queryKey: [name] });
}
