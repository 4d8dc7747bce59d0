import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import type { Change, Claims, Database, Sql } from '../types.ts';
import { channel } from './changes.ts';
import { type Engine, type Order, startEngine } from './engine.ts';
import { lockFolder } from './lock.ts';

const openingOf = (claims: Claims | undefined): Order => [
  { text: 'begin' },
  ...(claims
    ? [
        {
          text: `select set_config('request.jwt.claims', $1, true), set_config('role', $2, true)`,
          values: [JSON.stringify(claims), claims.role],
        },
      ]
    : []),
];

async function transact<Result>(
  engine: Engine,
  claims: Claims | undefined,
  work: (sql: Sql) => Promise<Result>,
): Promise<Result> {
  // Travels with the first statement.
  let opening = openingOf(claims);
  const sql: Sql = async <Row>(text: string, values: unknown[] = []) => {
    const order = [...opening, { text, values }];
    opening = [];
    return (await engine.run(order)).rows as Row[];
  };
  try {
    const result = await work(sql);
    const { command } = await engine.run([{ text: 'commit' }]);
    if (command !== 'COMMIT') throw new Error('The transaction was undone after an error in it.');
    return result;
  } catch (error) {
    if (!engine.hasEnded) await engine.run([{ text: 'rollback' }]);
    throw error;
  }
}

async function createDatabase(
  folder: string | undefined,
  onClose: () => Promise<void>,
): Promise<Database> {
  const listeners = new Set<(changes: Change[]) => void>();
  const start = () =>
    startEngine(folder, (changes) => {
      for (const listener of listeners) listener(changes);
    });
  let engine = await start();
  let last: Promise<unknown> = Promise.resolve();

  /** There is only one connection: everybody waits for the one before. */
  function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const turn = last.then(work);
    last = turn.catch(() => undefined);
    return turn;
  }

  /** Without anybody who listens, the triggers do nothing. */
  const follow = () =>
    engine.run([{ text: `${listeners.size ? 'listen' : 'unlisten'} ${channel}` }]);

  async function run<Result>(claims: Claims | undefined, work: (sql: Sql) => Promise<Result>) {
    if (engine.hasEnded && folder) {
      engine = await start();
      await follow();
    }
    return transact(engine, claims, work);
  }

  return {
    asPlatform: (work) => inTurn(() => run(undefined, work)),
    asCaller: (claims, work) => inTurn(() => run(claims, work)),
    onChanges(listener) {
      listeners.add(listener);
      if (listeners.size === 1) void inTurn(follow);
      return () => {
        if (listeners.delete(listener) && !listeners.size) void inTurn(follow);
      };
    },
    close: () =>
      inTurn(async () => {
        await engine.close();
        await onClose();
      }),
  };
}

export interface DatabaseOptions {
  /** In memory when absent. */
  dataDir?: string;
}

export async function openDatabase({ dataDir }: DatabaseOptions): Promise<Database> {
  if (!dataDir) return createDatabase(undefined, async () => undefined);
  await mkdir(dataDir, { recursive: true, mode: 0o700 });
  const unlock = await lockFolder(dataDir);
  try {
    return await createDatabase(join(dataDir, 'database'), unlock);
  } catch (error) {
    await unlock();
    throw error;
  }
}
