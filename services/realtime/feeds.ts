import type { Change, Claims, Database } from '../types.ts';
import { type Binding, wants } from './bindings.ts';
import { createVisibility } from './visibility.ts';

export interface Subscriber {
  claims: Claims;
  bindings: Binding[];
  send(event: string, payload: Record<string, unknown>): void;
  /** Ends the subscription with an error: the client joins again, with its newest token. */
  fail(reason: string): void;
}

const isExpired = ({ exp }: Claims) => typeof exp === 'number' && exp * 1000 < Date.now();

const messageOf = (ids: number[], change: Change) => ({
  ids,
  data: {
    schema: change.schema,
    table: change.table,
    type: change.type,
    commit_timestamp: change.committedAt,
    // The values are JSON already: the client has nothing to convert.
    columns: [],
    record: change.record ?? {},
    old_record: change.old ?? {},
    errors: null,
  },
});

export function createFeeds(database: Database) {
  const subscribers = new Set<Subscriber>();
  const readable = createVisibility(database);

  async function deliver(subscriber: Subscriber, changes: Change[]): Promise<void> {
    const wanted = changes.filter((change) =>
      subscriber.bindings.some((binding) => wants(binding, change)),
    );
    if (!wanted.length) return;
    if (isExpired(subscriber.claims)) {
      subscriber.fail('The token has expired');
      return;
    }
    for (const change of await readable(subscriber.claims, wanted)) {
      const ids = subscriber.bindings.filter((one) => wants(one, change)).map(({ id }) => id);
      subscriber.send('postgres_changes', messageOf(ids, change));
    }
  }

  let last = Promise.resolve();
  const close = database.onChanges((changes) => {
    // One transaction after the other, so that nobody sees them out of order.
    last = last.then(async () => {
      const deliveries = [...subscribers].map((subscriber) => deliver(subscriber, changes));
      const outcomes = await Promise.allSettled(deliveries);
      for (const outcome of outcomes) {
        if (outcome.status === 'rejected') console.error(outcome.reason);
      }
    });
  });

  return {
    add: (subscriber: Subscriber) => void subscribers.add(subscriber),
    remove: (subscriber: Subscriber) => void subscribers.delete(subscriber),
    async close(): Promise<void> {
      close();
      subscribers.clear();
      await last;
    },
  };
}

export type Feeds = ReturnType<typeof createFeeds>;
