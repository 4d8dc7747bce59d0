import { Refusal } from '../http/refusal.ts';

interface Count {
  taken: number;
  endsAt: number;
}

export interface Limit {
  /** Seconds until the next try is allowed; 0 when it is allowed now. */
  wait(key: string): number;
  take(key: string): void;
  /** Takes one try back. */
  giveBack(key: string): void;
  forget(key: string): void;
}

export function createLimit(most: number, seconds: number): Limit {
  const counts = new Map<string, Count>();

  const current = (key: string): Count | undefined => {
    const count = counts.get(key);
    if (count && count.endsAt > Date.now()) return count;
    counts.delete(key);
    return undefined;
  };

  const sweep = () => {
    for (const key of counts.keys()) current(key);
  };

  return {
    wait(key) {
      const count = current(key);
      if (!count || count.taken < most) return 0;
      return Math.ceil((count.endsAt - Date.now()) / 1000);
    },
    take(key) {
      const count = current(key);
      if (count) {
        count.taken += 1;
        return;
      }
      if (counts.size >= 10_000) sweep();
      counts.set(key, { taken: 1, endsAt: Date.now() + seconds * 1000 });
    },
    giveBack(key) {
      const count = current(key);
      if (count?.taken) count.taken -= 1;
    },
    forget: (key) => void counts.delete(key),
  };
}

export function needTry(limit: Limit, key: string): void {
  if (limit.wait(key)) {
    throw new Refusal(429, 'over_request_rate_limit', 'Request rate limit reached');
  }
}

/** Counts a try before the slow work, so that tries at the same moment don't slip through together. */
export function takeTry(limit: Limit, key: string): void {
  needTry(limit, key);
  limit.take(key);
}

/** The key under which a request is counted. With IPv6 one customer has a whole /64 network. */
export function callerAt(address: string): string {
  if (!address.includes(':') || address.includes('.')) return address;
  const [head = [], tail = []] = address.split('::').map((part) => part.split(':').filter(Boolean));
  const zeros = Array<string>(8 - head.length - tail.length).fill('0');
  return [...head, ...zeros, ...tail].slice(0, 4).join(':');
}

export const callerOf = ({ headers }: Request) => callerAt(headers.get('x-real-ip') ?? '');
