import { setImmediate as nextTurn } from 'node:timers/promises';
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

function groupBy(subscribers: Iterable<Subscriber>, keyOf: (claims: Claims) => unknown) {
  const groups = new Map<unknown, Subscriber[]>();
  for (const subscriber of subscribers) {
    const key = keyOf(subscriber.claims);
    const group = groups.get(key) ?? [];
    group.push(subscriber);
    groups.set(key, group);
  }
  return [...groups.values()];
}

/** Milliseconds. A request takes some ten turns until it is answered, and waits as long in each. */
const longestTurn = 10;

export function createFeeds(database: Database) {
  const subscribers = new Set<Subscriber>();
  const { readable, statesOf } = createVisibility(database);

  let turnBegan = 0;
  async function letOthersRun(): Promise<void> {
    if (performance.now() - turnBegan < longestTurn) return;
    await nextTurn();
    turnBegan = performance.now();
  }

  /** `members` are one user's. The database is asked once for all sessions that are in the same state. */
  async function deliver(members: Subscriber[], changes: Change[]): Promise<void> {
    const wanted = new Set<Change>();
    const interested: Subscriber[] = [];
    for (const member of members) {
      const own = changes.filter((change) => member.bindings.some((one) => wants(one, change)));
      if (own.length && isExpired(member.claims)) member.fail('The token has expired');
      else if (own.length) interested.push(member);
      for (const change of own) wanted.add(change);
      await letOthersRun();
    }
    const states = await statesOf(interested.map(({ claims }) => claims));
    for (const group of groupBy(interested, (claims) => states.get(claims.session_id))) {
      await show(
        group,
        changes.filter((change) => wanted.has(change)),
      );
    }
  }

  async function show(members: Subscriber[], changes: Change[]): Promise<void> {
    const [first] = members;
    const shown = first ? await readable(first.claims, changes) : [];
    for (const member of members) {
      for (const change of shown) {
        await letOthersRun();
        if (!subscribers.has(member)) break;
        const ids = member.bindings.filter((one) => wants(one, change)).map(({ id }) => id);
        if (ids.length) member.send('postgres_changes', messageOf(ids, change));
      }
    }
  }

  let last = Promise.resolve();
  const close = database.onChanges((changes) => {
    // One transaction after the other, so that nobody sees them out of order, and one user after
    // the other, so that requests get their turn at the database in between.
    last = last.then(async () => {
      for (const members of groupBy(subscribers, ({ sub, role }) => sub ?? role)) {
        await deliver(members, changes).catch(console.error);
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
