import { randomUUID } from 'node:crypto';
import type { WebSocket } from 'ws';
import { type Limit, takeTry } from '../auth/limits.ts';
import { claimsOf } from '../http/gate.ts';
import type { Claims } from '../types.ts';
import { type Binding, readBinding } from './bindings.ts';
import type { Feeds, Subscriber } from './feeds.ts';
import { decodeFrame, encoderOf, type Frame } from './frames.ts';
import type { Member, Presence } from './presence.ts';

export interface RealtimeContext {
  feeds: Feeds;
  presence: Presence;
  /** Checks the access tokens. */
  key: Buffer;
  caller: string;
  // These for each caller.
  joins: Limit;
  announcements: Limit;
  onSent(): void;
}

type Channel = Subscriber & Member & { joinRef: string | null };
type Fields = Record<string, unknown>;

const mostChannels = 50;
/** Of all channels together; those of the client have one or two each. */
const mostBindings = 100;
const longestName = 255;
/** Characters as JSON. */
const longestBindings = 3000;
const longestPresence = 500;
const deepestPayload = 16;

const isDeeperThan = (levels: number, value: unknown): boolean =>
  typeof value === 'object' &&
  value !== null &&
  (levels === 0 || Object.values(value).some((inner) => isDeeperThan(levels - 1, inner)));

const fieldsOf = (value: unknown): Fields =>
  typeof value === 'object' && value !== null ? (value as Fields) : {};

const textOf = (value: unknown) => (typeof value === 'string' && value ? value : undefined);

const tooManyBindings = () => new Error('Too many listeners for changes');

function readBindings(list: unknown): Binding[] {
  const wanted = Array.isArray(list) ? list : [];
  if (JSON.stringify(wanted).length > longestBindings) throw tooManyBindings();
  // Identifiers start at 1: the client takes 0 for none.
  const bindings = wanted.flatMap((value, index) => readBinding(value, index + 1) ?? []);
  if (bindings.length < wanted.length) throw new Error('Unsupported listener for changes');
  return bindings;
}

function readPresenceKey(value: unknown): string {
  const key = textOf(value) ?? randomUUID();
  // Clients keep a room in a plain object, where a key such as "constructor" is taken already.
  if (key.length > longestName || key in Object.prototype) throw new Error('Invalid presence key');
  return key;
}

function readPresence(value: unknown): Fields {
  const fields = fieldsOf(value);
  if (JSON.stringify(fields).length > longestPresence) throw new Error('The presence is too large');
  return fields;
}

export function connect(socket: WebSocket, version: string | null, context: RealtimeContext): void {
  const { feeds, presence, key, caller, joins, announcements, onSent } = context;
  const encode = encoderOf(version);
  const channels = new Map<string, Channel>();

  const send = (frame: Frame) => {
    if (socket.readyState !== socket.OPEN) return;
    socket.send(encode(frame));
    onSent();
  };
  const reply = ({ joinRef, ref, topic }: Frame, status: 'ok' | 'error', response: Fields = {}) =>
    send({ joinRef, ref, topic, event: 'phx_reply', payload: { status, response } });

  function drop(channel: Channel): void {
    if (channels.get(channel.topic) === channel) channels.delete(channel.topic);
    feeds.remove(channel);
    presence.leave(channel);
  }

  function createChannel(frame: Frame, claims: Claims, bindings: Binding[]): Channel {
    const { topic, joinRef } = frame;
    const options = fieldsOf(fieldsOf(frame.payload.config).presence);
    const channel: Channel = {
      topic,
      joinRef,
      claims,
      bindings,
      presenceKey: readPresenceKey(options.key),
      watchesPresence: options.enabled === true,
      send: (event, payload) => send({ joinRef: null, ref: null, topic, event, payload }),
      fail(reason) {
        drop(channel);
        send({ joinRef, ref: joinRef, topic, event: 'phx_error', payload: { reason } });
      },
    };
    return channel;
  }

  function join(frame: Frame): void {
    const { topic, payload } = frame;
    takeTry(joins, caller);
    const claims = claimsOf(key, textOf(payload.access_token));
    const bindings = readBindings(fieldsOf(payload.config).postgres_changes);
    const before = channels.get(topic);
    if (before) drop(before);
    if (channels.size >= mostChannels) throw new Error('Too many channels');
    const held = [...channels.values()].flatMap((channel) => channel.bindings);
    if (held.length + bindings.length > mostBindings) throw tooManyBindings();

    const channel = createChannel(frame, claims, bindings);
    channels.set(topic, channel);
    if (bindings.length) feeds.add(channel);
    reply(frame, 'ok', { postgres_changes: bindings });
    presence.join(channel);
    if (bindings.length) {
      channel.send('system', {
        channel: topic.replace(/^realtime:/, ''),
        extension: 'postgres_changes',
        message: 'Subscribed to PostgreSQL',
        status: 'ok',
      });
    }
  }

  const actions: Record<string, (channel: Channel, frame: Frame) => void> = {
    access_token(channel, { payload }) {
      try {
        channel.claims = claimsOf(key, textOf(payload.access_token));
      } catch (error) {
        channel.fail((error as Error).message);
      }
    },
    presence(channel, frame) {
      const { event, payload } = frame.payload;
      if (event === 'track') {
        takeTry(announcements, caller);
        presence.track(channel, readPresence(payload));
      } else presence.untrack(channel);
      reply(frame, 'ok');
    },
    phx_leave(channel, frame) {
      const { joinRef, topic } = frame;
      drop(channel);
      reply(frame, 'ok');
      send({ joinRef, ref: joinRef, topic, event: 'phx_close', payload: {} });
    },
  };

  function take(frame: Frame): void {
    const { topic, event } = frame;
    if (topic.length > longestName) throw new Error('The topic is too long');
    if (isDeeperThan(deepestPayload, frame.payload)) throw new Error('Nested too deeply');
    const channel = channels.get(topic);
    const action = Object.hasOwn(actions, event) ? actions[event] : undefined;
    if (topic === 'phoenix' && event === 'heartbeat') reply(frame, 'ok');
    else if (event === 'phx_join') join(frame);
    else if (!channel) throw new Error('unmatched topic');
    else if (!action) throw new Error(`"${event}" is not available`);
    else action(channel, frame);
  }

  socket.on('message', (data, isBinary) => {
    const frame = isBinary ? undefined : decodeFrame(data.toString());
    if (!frame) return;
    try {
      take(frame);
    } catch (error) {
      reply(frame, 'error', { reason: (error as Error).message });
    }
  });
  socket.on('close', () => {
    for (const channel of [...channels.values()]) drop(channel);
  });
  socket.on('error', () => socket.terminate());
}
