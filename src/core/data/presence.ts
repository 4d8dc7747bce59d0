/*
 * Shares one realtime channel per room name among all holders and counts them. The first acquire
 * subscribes the channel and swaps its `on` for one that files presence callbacks in sets, from
 * which each event is passed on. The last release clears those sets and starts a timer that
 * removes the channel, unless another acquire comes first.
 */
import type { RealtimeChannel } from '@supabase/realtime-js';
import { realtime } from './realtime';

const DEFAULT_ROOM = 'support_presence_room';
/** An empty room stays open for a moment: the next page may want it, and couldn't join while the client leaves. */
const STAY_MS = 1000;

type Callback = (event?: unknown) => void;
type Kind = 'sync' | 'join' | 'leave';
type Listen = (type: string, filter: { event?: string }, callback?: Callback) => RealtimeChannel;

interface PresenceChannelEntry {
  channel: RealtimeChannel;
  refCount: number;
  callbacks: Record<Kind, Set<Callback>>;
  closing?: ReturnType<typeof setTimeout>;
}

const rooms = new Map<string, PresenceChannelEntry>();

/**
 * Without this, an error in one holder's callback would end the loop and keep the event from the
 * rest.
 */
function guarded(step: string, callback: Callback, ...event: unknown[]) {
  try {
    callback(...event);
  } catch (error) {
    console.error(`${step} callback error:`, error);
  }
}

function openRoom(name: string): PresenceChannelEntry {
  const channel = realtime.channel(name);
  const callbacks = {
    sync: new Set<Callback>(),
    join: new Set<Callback>(),
    leave: new Set<Callback>(),
  };
  // Bound before `channel.on` is replaced below; looked up later, it would be `register` calling
  // itself.
  const listen = channel.on.bind(channel) as Listen;

  listen('presence', { event: 'sync' }, () => {
    for (const callback of callbacks.sync) guarded('Presence sync', callback);
  });
  for (const kind of ['join', 'leave'] as const) {
    listen('presence', { event: kind }, (event) => {
      for (const callback of callbacks[kind]) guarded(`Presence ${kind}`, callback, event);
    });
  }
  channel.subscribe();

  // After `subscribe` the client takes no new listeners, so the room keeps those of its holders in `callbacks`.
  const register: Listen = (type, filter, callback) => {
    if (type !== 'presence') return listen(type, filter, callback);
    if (typeof callback !== 'function') return channel;
    // Any event other than join and leave counts as a sync.
    const kind = filter?.event === 'join' || filter?.event === 'leave' ? filter.event : 'sync';
    callbacks[kind].add(callback);
    // A holder that comes after the room's last sync would otherwise show nothing until the next
    // one.
    if (kind === 'sync') guarded('Immediate presence', callback);
    return channel;
  };
  channel.on = register as RealtimeChannel['on'];
  return { channel, refCount: 0, callbacks };
}

/** Joins a room, of which all screens share the channel. Each caller ends with `releasePresenceChannel`. */
export function acquirePresenceChannel(name = DEFAULT_ROOM): RealtimeChannel {
  const room = rooms.get(name) ?? openRoom(name);
  rooms.set(name, room);
  clearTimeout(room.closing);
  room.refCount += 1;
  return room.channel;
}

/**
 * A string names the room; a function is the callback to drop, and the room is then `name`.
 */
export function releasePresenceChannel(nameOrCallback?: string | Callback, name = DEFAULT_ROOM) {
  const roomName = typeof nameOrCallback === 'string' ? nameOrCallback : name;
  const room = rooms.get(roomName);
  if (!room) return;

  const callbacks = Object.values(room.callbacks);
  if (typeof nameOrCallback === 'function') {
    for (const set of callbacks) set.delete(nameOrCallback);
  }
  // Surplus releases stop at 0, so the next acquire still counts as 1.
  room.refCount = Math.max(0, room.refCount - 1);
  if (room.refCount > 0) return;

  // Whoever acquires the room before it closes gets the same channel but must register callbacks
  // again.
  for (const set of callbacks) set.clear();
  void room.channel.untrack();
  clearTimeout(room.closing);
  room.closing = setTimeout(() => {
    rooms.delete(roomName);
    void realtime.removeChannel(room.channel);
  }, STAY_MS);
}
