import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import type { Change, Claims, Database, Sql } from '../types.ts';
import { channel } from './changes.ts';
import { checkpointIfDue } from './durability.ts';
import { type Batch, type Engine, type Statement, startEngine } from './engine.ts';
import { lockFolder } from './lock.ts';
import { monotonicNow } from './timeouts.ts';
import { asServer, createTurns } from './turns.ts';

const openingOf = (claims: Claims | undefined): Batch => [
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

const commit: Statement = { text: 'commit' };

/** Milliseconds that one transaction may keep everybody else waiting, as on the hosted platform. */
const timeLimits: Partial<Record<Claims['role'], number>> = { anon: 3000, authenticated: 8000 };

async function transact<Result>(
  engine: Engine,
  claims: Claims | undefined,
  work: (sql: Sql) => Promise<Result>,
): Promise<Result> {
  // Travels with the first statement.
  let opening = openingOf(claims);
  let isOver = false;
  const timeLimit = claims && timeLimits[claims.role];
  const deadline = timeLimit && monotonicNow() + timeLimit;
  const sql: Sql = async <Row>(text: string, values: unknown[] = [], isLast = false) => {
    const batch = [...opening, { text, values, deadline }, ...(isLast ? [commit] : [])];
    opening = [];
    const { rows } = await engine.run(batch);
    isOver = isLast;
    return rows as Row[];
  };
  try {
    const result = await work(sql);
    const { command } = isOver ? { command: 'COMMIT' } : await engine.run([commit]);
    if (command !== 'COMMIT') throw new Error('The transaction was undone after an error in it.');
    return result;
  } catch (error) {
    if (!isOver && !engine.hasEnded) await engine.run([{ text: 'rollback' }]);
    throw error;
  }
}

const minute = 60_000;

/** Ignores an error here: the next request to the database fails with the same one and reports it. */
const leaveToNext = () => undefined;

/** Milliseconds. Each try to open it takes seconds, in which everybody waits. */
const pauseAfterFailure = 5000;

/** Opens in the background: whoever asks first waits for it. */
function createDatabase(folder: string | undefined, onClose: () => Promise<void>): Database {
  const listeners = new Set<(changes: Change[]) => void>();
  const turns = createTurns();
  let engine: Engine | undefined;
  let failure: { error: unknown; at: number } | undefined;
  let isClosed = false;

  /** Without anybody who listens, the triggers do nothing. */
  const follow = ({ run }: Engine) =>
    run([{ text: `${listeners.size ? 'listen' : 'unlisten'} ${channel}` }]);

  /** Again after a breakdown, unless everything was in memory. */
  async function open(): Promise<Engine> {
    if (isClosed) throw new Error('The database is closed.');
    if (engine && !(engine.hasEnded && folder)) return engine;
    if (failure && monotonicNow() - failure.at < pauseAfterFailure) throw failure.error;
    engine = await asServer(() =>
      startEngine(folder, (changes) => {
        for (const listener of listeners) listener(changes);
      }),
    ).catch((error: unknown) => {
      failure = { error, at: monotonicNow() };
      throw error;
    });
    await follow(engine);
    return engine;
  }

  const inTurn = <Result>(
    work: (engine: Engine) => Promise<Result>,
    size?: number,
  ): Promise<Result> => turns.take(() => open().then(work), size);

  /** A database that isn't open yet will follow by itself. */
  function listenersChanged(): void {
    if (engine) inTurn(follow).catch(leaveToNext);
  }

  const reportUnlessClosed = (error: unknown) => isClosed || console.error(error);

  /** Nothing else does it here, and old row versions and estimates slow every query. */
  function tidy(): void {
    inTurn(({ run }) => run([{ text: 'vacuum (analyze)' }])).catch(reportUnlessClosed);
    timer = setTimeout(tidy, 60 * minute).unref();
  }
  let timer = folder ? setTimeout(tidy, minute).unref() : undefined;

  let checkpointTimer: NodeJS.Timeout | undefined;
  function checkpoint(): void {
    checkpointTimer = undefined;
    asServer(() => inTurn(checkpointIfDue)).catch(reportUnlessClosed);
  }

  function inTransaction<Result>(
    claims: Claims | undefined,
    work: (sql: Sql) => Promise<Result>,
    size?: number,
  ) {
    return inTurn(
      (engine) =>
        transact(engine, claims, work).finally(() => {
          checkpointTimer ??= setTimeout(checkpoint, 1000).unref();
        }),
      size,
    );
  }

  return {
    asPlatform: (work) => inTransaction(undefined, work),
    asCaller: inTransaction,
    onChanges(listener) {
      listeners.add(listener);
      if (listeners.size === 1) listenersChanged();
      return () => {
        if (listeners.delete(listener) && !listeners.size) listenersChanged();
      };
    },
    async close() {
      clearTimeout(timer);
      await turns.take(async () => {
        isClosed = true;
        clearTimeout(checkpointTimer);
        await engine?.close();
        await onClose();
      });
      turns.close();
    },
  };
}

export interface DatabaseOptions {
  /** In memory when absent. */
  dataDir?: string;
}

export async function openDatabase({ dataDir }: DatabaseOptions): Promise<Database> {
  if (!dataDir) return createDatabase(undefined, async () => undefined);
  await mkdir(dataDir, { recursive: true, mode: 0o700 });
  return createDatabase(join(dataDir, 'database'), await lockFolder(dataDir));
}
