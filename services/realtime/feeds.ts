import { setImmediate as letOthersRun } from 'node:timers/promises';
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

interface Audience {
  claims: Claims;
  members: Subscriber[];
}

function audiencesOf(subscribers: Iterable<Subscriber>): Audience[] {
  const audiences = new Map<string, Audience>();
  for (const subscriber of subscribers) {
    const key = JSON.stringify(subscriber.claims);
    const audience = audiences.get(key) ?? { claims: subscriber.claims, members: [] };
    audience.members.push(subscriber);
    audiences.set(key, audience);
  }
  return [...audiences.values()];
}

export function createFeeds(database: Database) {
  const subscribers = new Set<Subscriber>();
  const readable = createVisibility(database);

  /** The database is asked once for all channels of one caller. */
  async function deliver({ claims, members }: Audience, changes: Change[]): Promise<void> {
    const wanted = new Set<Change>();
    const interested: Subscriber[] = [];
    for (const member of members) {
      const own = changes.filter((change) => member.bindings.some((one) => wants(one, change)));
      for (const change of own) wanted.add(change);
      if (own.length) interested.push(member);
      await letOthersRun();
    }
    if (isExpired(claims)) {
      for (const member of interested) member.fail('The token has expired');
      return;
    }
    const shown = await readable(
      claims,
      changes.filter((change) => wanted.has(change)),
    );
    for (const member of interested) {
      if (!subscribers.has(member)) continue;
      for (const change of shown) {
        const ids = member.bindings.filter((one) => wants(one, change)).map(({ id }) => id);
        if (ids.length) member.send('postgres_changes', messageOf(ids, change));
      }
      await letOthersRun();
    }
  }

  let last = Promise.resolve();
  const close = database.onChanges((changes) => {
    // One transaction after the other, so that nobody sees them out of order, and one caller after
    // the other, so that requests get their turn at the database in between.
    last = last.then(async () => {
      for (const audience of audiencesOf(subscribers)) {
        await deliver(audience, changes).catch(console.error);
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
