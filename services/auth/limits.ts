interface Count {
  taken: number;
  endsAt: number;
}

export interface Limit {
  /** Seconds until the next try is allowed; 0 when it is allowed now. */
  wait(key: string): number;
  take(key: string): void;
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
    forget: (key) => void counts.delete(key),
  };
}
