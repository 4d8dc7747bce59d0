import { AsyncLocalStorage } from 'node:async_hooks';

/** Who sends a request. One person can make many accounts, but has one network. */
export interface Caller {
  network: string;
  account: string;
}

/** The sender of the request that is being answered; none for the server's own work. */
const current = new AsyncLocalStorage<Caller>();

/** Whatever `work` asks of the database counts as the caller's. */
export const answerFor = <Result>(caller: Caller, work: () => Promise<Result>) =>
  current.run(caller, work);

export const asServer = <Result>(work: () => Result) => current.exit(work);

interface Turn {
  network: string;
  account: string;
  begin(): void;
}

const halvingSeconds = 5;

/** An insert of many rows takes about a millisecond for each kilobyte. */
const bytesPerMillisecond = 1024;

/**
 * The database does one thing at a time. Next is whoever kept it least lately: first among the
 * networks, then among the accounts of one network.
 */
export function createTurns() {
  const waiting: Turn[] = [];
  let isTaken = false;

  /** Milliseconds by network, and by network with account. */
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

  const compare = (one: Turn, other: Turn) =>
    usedBy(one.network) - usedBy(other.network) || usedBy(one.account) - usedBy(other.account);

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
      const { network, account } = current.getStore() ?? { network: '', account: '' };
      const turn = { network, account: `${network} ${account}` };
      // Counted before it begins: a new account's large request then waits for the small ones of others.
      count(turn, size / bytesPerMillisecond);
      await new Promise<void>((begin) => {
        waiting.push({ ...turn, begin });
        next();
      });
      const beganAt = performance.now();
      try {
        return await work();
      } finally {
        count(turn, performance.now() - beganAt);
        isTaken = false;
        next();
      }
    },
    close: () => clearInterval(halving),
  };
}
