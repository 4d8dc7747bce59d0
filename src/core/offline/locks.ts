import { deviceValues } from './deviceValues';

/** Hidden pages run their timers once a minute; a lease must outlast that. */
const LEASE_MS = 150_000;
const RENEW_MS = 30_000;
const ASK_AGAIN_MS = 50;

const turns = new Map<string, Promise<unknown>>();

/** Runs the work while no other page or worker of this device does work of the same name. */
export function exclusively<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  const locks = globalThis.navigator?.locks;
  if (locks) return locks.request(name, work) as Promise<Result>;
  const turn = (turns.get(name) ?? Promise.resolve()).then(() => withLease(name, work));
  turns.set(
    name,
    turn.catch(() => {}),
  );
  return turn;
}

/** For pages without browser locks: a record that its holder renews and that runs out by itself. */
async function withLease<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  const key = `lock_${name}`;
  let lease = await takeLease(key);
  const renewal = setInterval(async () => {
    const next = newLease();
    if (await deviceValues.replaceAll({ [key]: lease }, { [key]: next })) lease = next;
  }, RENEW_MS);
  try {
    return await work();
  } finally {
    clearInterval(renewal);
    await deviceValues.replaceAll({ [key]: lease }, { [key]: undefined });
  }
}

async function takeLease(key: string): Promise<string> {
  for (;;) {
    const standing = await deviceValues.get<string>(key);
    const lease = newLease();
    const isFree = !standing || Number.parseInt(standing, 10) < Date.now();
    if (isFree && (await deviceValues.replaceAll({ [key]: standing }, { [key]: lease }))) {
      return lease;
    }
    await new Promise((resolve) => setTimeout(resolve, ASK_AGAIN_MS));
  }
}

const newLease = () => `${Date.now() + LEASE_MS} ${Math.random()}`;
