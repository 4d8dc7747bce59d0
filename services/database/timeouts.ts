import { Session } from 'node:inspector';
import type { PGlite } from '@electric-sql/pglite';
import { limitMemory } from './memory.ts';

/*
 * PostgreSQL's own statement_timeout needs a signal, and a thread that is busy with WebAssembly
 * takes neither timers nor messages. Only the inspector can run code in it meanwhile (within this
 * process; no port is opened). That code raises the flags that the signal would have raised.
 */

const hook = 'cancelLateStatement';

/** As PostgreSQL says it. */
export const timeoutError = {
  code: '57014',
  severity: 'ERROR',
  message: 'canceling statement due to statement timeout',
};

const never = new Promise<never>(() => undefined);

interface Internals {
  HEAPU8: Uint8Array;
  _InterruptPending: number;
  _QueryCancelPending: number;
}

/**
 * In the database's thread: a statement with a deadline is cancelled after it, and has limited
 * memory. One that goes on for `mostDelay` milliseconds costs the thread its life: comparing texts or
 * lists, for one, never looks at the flags until it is done.
 */
export function createTimedRunner(postgres: PGlite, mostDelay: number) {
  const internals = postgres.Module as unknown as Internals;
  const setFlag = (address: number, value: number) => {
    internals.HEAPU8[address] = value;
  };
  let due = Number.POSITIVE_INFINITY;
  let isGivenUp = false;
  limitMemory(postgres, () => Number.isFinite(due));
  Reflect.set(globalThis, hook, () => {
    const delay = monotonicNow() - due;
    // The call may arrive when the late statement is over and somebody else's is running.
    if (delay < 0) return false;
    setFlag(internals._QueryCancelPending, 1);
    setFlag(internals._InterruptPending, 1);
    isGivenUp ||= delay > mostDelay;
    return isGivenUp;
  });

  return async <Result>(deadline: number | undefined, run: () => Promise<Result>) => {
    due = deadline ?? Number.POSITIVE_INFINITY;
    try {
      return await run();
    } catch (error) {
      const failure = error as Error & { code?: string };
      if (failure.code === timeoutError.code) failure.message = timeoutError.message;
      throw failure;
    } finally {
      // This thread is being ended, and must not begin to commit.
      if (isGivenUp) await never;
      due = Number.POSITIVE_INFINITY;
      setFlag(internals._QueryCancelPending, 0);
    }
  };
}

/** Milliseconds, the same in all threads. */
export const monotonicNow = () => Number(process.hrtime.bigint()) / 1e6;

const call = JSON.stringify({
  id: 1,
  method: 'Runtime.evaluate',
  params: { expression: `globalThis.${hook}?.()` },
});

/**
 * In the server's thread: keeps interrupting the named thread from the deadline on, and calls
 * `endThread` when that doesn't help. Returns the function that stops it.
 */
export function interruptAfter(
  deadline: number,
  threadName: string,
  endThread: () => void,
): () => void {
  let session: Session | undefined;
  let sessionId: string | undefined;

  function attach(): Session {
    const opened = new Session();
    opened.connect();
    opened.on('NodeWorker.attachedToWorker', ({ params }) => {
      if (params.workerInfo.title.includes(threadName)) sessionId = params.sessionId;
    });
    // Not earlier: the inspector would take back the end of a thread that is still answering it.
    opened.on('NodeWorker.receivedMessageFromWorker', ({ params }) => {
      if (JSON.parse(params.message).result?.result?.value === true) endThread();
    });
    opened.post('NodeWorker.enable', { waitForDebuggerOnStart: false });
    return opened;
  }

  // Again and again, because PostgreSQL forgets the flags between the steps of a statement.
  function interrupt(): void {
    session ??= attach();
    if (sessionId) session.post('NodeWorker.sendMessageToWorker', { sessionId, message: call });
    timer = setTimeout(interrupt, 50);
  }
  let timer = setTimeout(interrupt, Math.max(0, deadline - monotonicNow()));

  return () => {
    clearTimeout(timer);
    session?.disconnect();
  };
}
