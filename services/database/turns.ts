import { AsyncLocalStorage } from 'node:async_hooks';

/** Who sends a request. One person can make many accounts, or come with one from many networks. */
export interface Caller {
  network: string;
  /** Visitors have one for each network. */
  account: string;
}

/** The sender of the request that is being answered; none for the server's own work. */
const current = new AsyncLocalStorage<Caller>();

/** Whatever `work` asks of the database counts as the caller's. */
export const answerFor = <Result>(caller: Caller, work: () => Promise<Result>) =>
  current.run(caller, work);

export const asServer = <Result>(work: () => Result) => current.exit(work);

interface Turn extends Caller {
  begin(): void;
}

const halvingSeconds = 5;

/** An insert of many rows takes about a millisecond for each kilobyte. */
const bytesPerMillisecond = 1024;

/**
 * The database does one thing at a time. Next is whoever kept it least lately. The time of their
 * network counts, or that of their account if it is longer; between equals the account decides.
 */
export function createTurns() {
  const waiting: Turn[] = [];
  let isTaken = false;

  /** Milliseconds by network, and by account. */
  const used = new Map<string, number>();
  const usedBy = (key: string) => used.get(key) ?? 0;
  const halving = setInterval(() => {
    for (const [key, time] of used) {
      if (time < 1) used.delete(key);
      else used.set(key, time / 2);
    }
  }, halvingSeconds * 1000).unref();

  const count = ({ network, account }: Caller, time: number) => {
    for (const key of [network, account]) used.set(key, usedBy(key) + time);
  };

  const longest = ({ network, account }: Caller) => Math.max(usedBy(network), usedBy(account));
  const compare = (one: Caller, other: Caller) =>
    longest(one) - longest(other) || usedBy(one.account) - usedBy(other.account);

  function next(): void {
    let first = waiting[0];
    if (isTaken || !first) return;
    for (const turn of waiting) if (compare(turn, first) < 0) first = turn;
    waiting.splice(waiting.indexOf(first), 1);
    isTaken = true;
    first.begin();
  }

  return {
    /** `size`: the bytes that the work brings along. */
    async take<Result>(work: () => Promise<Result>, size = 0): Promise<Result> {
      const caller = current.getStore() ?? { network: '', account: 'server' };
      // Counted before it begins: a new account's large request then waits for the small ones of others.
      count(caller, size / bytesPerMillisecond);
      await new Promise<void>((begin) => {
        waiting.push({ ...caller, begin });
        next();
      });
      const beganAt = performance.now();
      try {
        return await work();
      } finally {
        count(caller, performance.now() - beganAt);
        isTaken = false;
        next();
      }
    },
    close: () => clearInterval(halving),
  };
}
