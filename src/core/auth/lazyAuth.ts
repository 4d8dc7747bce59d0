// Stands in for the sign-in client until that is loaded. A visitor needs its 16 kB only to sign in, and the
// first screen of a signed-in user needn't wait for them.

import type {
  AuthClient as Client,
  GoTrueClientOptions,
  Session,
  Subscription,
} from '@supabase/auth-js';
import { readLocalJson } from '../device/localValues';
import { whenPageIdle } from '../platform/idle';

type RealClient = InstanceType<typeof Client>;
type Listener = Parameters<RealClient['onAuthStateChange']>[0];

/** The client renews a session that ends sooner than this. */
const MARGIN_MS = 90_000;

const timeLeft = (session: Session) => (session.expires_at ?? 0) * 1000 - Date.now();

export const isFresh = (session: Session) => timeLeft(session) > MARGIN_MS;
export const hasExpired = (session: Session) => timeLeft(session) <= 0;

type Settings = GoTrueClientOptions & { fetch: typeof fetch; storageKey: string };

function lazyClient(settings: Settings) {
  const key = settings.storageKey;
  const stored = () => readLocalJson(key) as Session | undefined;
  const listeners = new Map<Listener, Subscription | undefined>();
  let loading: Promise<RealClient> | undefined;
  let started: RealClient | undefined;

  function load() {
    loading ??= start().catch((error) => {
      loading = undefined;
      throw error;
    });
    return loading;
  }

  async function start() {
    const { createClient, openLinkSession } = await import('./signInClient');
    const client = createClient({ ...settings, detectSessionInUrl: false });
    started = client;
    const before = stored();
    const opened = await openLinkSession(client).catch(() => null);
    // Before the listeners are added: they would be told of an existing session as of a new sign-in.
    await client.initialize();
    for (const listener of listeners.keys()) {
      listeners.set(listener, client.onAuthStateChange(listener).data.subscription);
    }
    if (opened) tell('SIGNED_IN', opened);
    else if (before && !stored()) tell('SIGNED_OUT', null);
    return client;
  }

  function tell(...event: Parameters<Listener>) {
    for (const listener of listeners.keys()) void listener(...event);
  }

  async function getSession() {
    const session = stored();
    if ((!session || isFresh(session)) && !bringsSession)
      return { data: { session: session ?? null }, error: null };
    return (await load()).getSession();
  }

  /**
   * After a failed renewal the client makes no other for a minute, even when the connection is back.
   * It has no public way to end that pause.
   */
  function allowRenewal() {
    if (started) Object.assign(started, { lastRefreshFailure: null });
  }

  function onAuthStateChange(listener: Listener) {
    const own: Listener = (event, session) => listener(event, session);
    listeners.set(own, undefined);
    loading?.then(
      (client) => {
        if (listeners.has(own) && !listeners.get(own)) {
          listeners.set(own, client.onAuthStateChange(own).data.subscription);
        }
      },
      // The next load adds all listeners.
      () => {},
    );
    const unsubscribe = () => {
      listeners.get(own)?.unsubscribe();
      listeners.delete(own);
    };
    return { data: { subscription: { id: '', callback: listener, unsubscribe } } };
  }

  /** Another tab has signed in while this one had nobody. */
  async function hearOfSession(event: StorageEvent) {
    if (event.key !== key || started || !stored()) return;
    // A new session is told of at once, also when the client can't be fetched just now.
    const { data } = await getSession();
    if (data.session) tell('SIGNED_IN', data.session);
    loadSoon();
  }

  function loadInTime() {
    if (bringsSession) loadSoon();
    else if (stored()) void whenPageIdle().then(loadSoon);
    else {
      // The first press or key on the page loads the client, before a form needs it.
      for (const sign of ['pointerdown', 'keydown'])
        addEventListener(sign, loadSoon, { once: true });
      window.addEventListener('storage', (event) => void hearOfSession(event).catch(() => {}));
    }
  }

  const bringsSession = /[#&?](access_token|error|error_description)=/.test(
    globalThis.location?.href,
  );
  const loadSoon = () => void load().catch(() => {});
  // Pages are also rendered while the application is built.
  if (globalThis.window) loadInTime();

  return { load, getSession, allowRenewal, onAuthStateChange };
}

const loadedWithFirstUse = [
  'getUser',
  'resend',
  'resetPasswordForEmail',
  'setSession',
  'signInWithPassword',
  'signOut',
  'signUp',
  'stopAutoRefresh',
  'updateUser',
  'verifyOtp',
] as const;

type AuthClient = Pick<
  RealClient,
  'getSession' | 'onAuthStateChange' | (typeof loadedWithFirstUse)[number]
> & { allowRenewal(): void };

export function createAuthClient(settings: Settings): AuthClient {
  const { load, ...atHand } = lazyClient(settings);
  const lazy = loadedWithFirstUse.map((name) => [
    name,
    async (...args: never[]) => {
      const client = await load();
      return (client[name] as (...args: never[]) => unknown).apply(client, args);
    },
  ]);
  return { ...atHand, ...Object.fromEntries(lazy) };
}
