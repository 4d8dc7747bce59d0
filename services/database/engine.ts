import { randomUUID } from 'node:crypto';
import { Worker } from 'node:worker_threads';
import type { Change } from '../types.ts';
import { interruptAfter, timeoutError } from './timeouts.ts';
import { unavailable } from './unusable.ts';

export interface Statement {
  text: string;
  values?: unknown[];
  /** By `monotonicNow`; the statement is cancelled when it runs beyond it. */
  deadline?: number;
}

/** Carried out one after the other up to the first error. */
export type Batch = Statement[];

interface Result {
  /** The rows that the last statement with values returned. */
  rows: unknown[];
  /** What the last statement did, such as `COMMIT`. */
  command: string | undefined;
}

interface ErrorFields {
  /** PostgreSQL's own, of five characters. */
  code: string | undefined;
  severity: string | undefined;
  detail: string | undefined;
  hint: string | undefined;
}

export type Report =
  | { kind: 'ready' }
  | ({ kind: 'result' } & Result)
  | { kind: 'error'; message: string; fields: ErrorFields }
  /** As JSON text. */
  | { kind: 'changes'; changes: string };

export interface Engine {
  /** Only one batch at a time. */
  run(batch: Batch): Promise<Result>;
  readonly hasEnded: boolean;
  close(): Promise<void>;
}

/** Milliseconds. The last resort, for a statement that has no deadline. */
const patience = 60_000;

interface Waiting {
  resolve(result: Result): void;
  reject(error: Error): void;
}

/**
 * PostgreSQL in a thread of its own: statements don't hold up the server, and the thread has the
 * stack that a deeply nested value needs until PostgreSQL itself finds it too deep.
 */
export async function startEngine(
  folder: string | undefined,
  onChanges: (changes: Change[]) => void,
): Promise<Engine> {
  const name = `database ${randomUUID()}`;
  const worker = new Worker(new URL('./thread.js', import.meta.url), {
    name,
    workerData: folder,
    execArgv: [],
    resourceLimits: { stackSizeMb: 64 },
  });
  let waiting: Waiting | undefined;
  let hasEnded = false;
  let endReason = unavailable('The database has stopped.');

  const next = () =>
    new Promise<Result>((resolve, reject) => {
      waiting = { resolve, reject };
    });

  worker.on('message', (report: Report) => {
    if (report.kind === 'changes') onChanges(JSON.parse(report.changes));
    else if (report.kind === 'ready') waiting?.resolve({ rows: [], command: undefined });
    else if (report.kind === 'result') waiting?.resolve(report);
    else waiting?.reject(Object.assign(new Error(report.message), report.fields));
  });
  const fail = (error: unknown) => waiting?.reject(error as Error);
  worker.on('error', fail);
  worker.on('messageerror', fail);
  const ended = new Promise<void>((resolve) => {
    worker.on('exit', () => {
      hasEnded = true;
      waiting?.reject(endReason);
      resolve();
    });
  });

  /** Nothing of the statement is committed, and whatever was answered before is on the disk. */
  function endLate(): void {
    endReason = Object.assign(new Error(), timeoutError);
    worker.terminate();
  }

  await next();
  return {
    get hasEnded() {
      return hasEnded;
    },
    async run(batch) {
      if (hasEnded) throw endReason;
      const result = next();
      worker.postMessage(batch);
      const impatience = setTimeout(() => worker.terminate(), patience);
      const deadline = batch.find((statement) => statement.deadline)?.deadline;
      const stopInterrupting = deadline ? interruptAfter(deadline, name, endLate) : undefined;
      return result.finally(() => {
        clearTimeout(impatience);
        stopInterrupting?.();
      });
    },
    async close() {
      if (!hasEnded) worker.postMessage('close');
      await ended;
    },
  };
}
