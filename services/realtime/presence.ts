/*
 * Keeps in memory which members are in each topic's room and what each has announced, which is
 * undefined until it tracks something. A member has to join first, since changes for somebody
 * outside the room are ignored. Track, untrack and leave share one function that stores the new
 * value and sends the difference to the watchers. A watcher gets the whole state once, on joining.
 */
import { randomUUID } from 'node:crypto';

export type Metas = Record<string, { metas: Record<string, unknown>[] }>;

export interface Member {
  /** Members with the same key count as one person. */
  presenceKey: string;
  topic: string;
  /** A client can be present without asking for the others. */
  watchesPresence: boolean;
  send(event: string, payload: Record<string, unknown>): void;
}

interface Track {
  reference: string;
  meta: Record<string, unknown>;
}

/** Everybody who enters gets what all of them say. */
const mostPresent = 1000;

/** Who is in which room, and what each says of itself. */
export function createPresence() {
  const rooms = new Map<string, Map<Member, Track | undefined>>();

  const metasOf = (member: Member, { reference, meta }: Track): Metas => ({
    [member.presenceKey]: { metas: [{ ...meta, phx_ref: reference }] },
  });

  function tell(topic: string, joins: Metas, leaves: Metas): void {
    for (const member of rooms.get(topic)?.keys() ?? []) {
      if (member.watchesPresence) member.send('presence_diff', { joins, leaves });
    }
  }

  function stateOf(topic: string): Metas {
    const state: Metas = {};
    for (const [member, track] of rooms.get(topic) ?? []) {
      if (!track) continue;
      // Two members with the same key end up as two metas under it.
      const present = state[member.presenceKey] ?? { metas: [] };
      present.metas.push({ ...track.meta, phx_ref: track.reference });
      state[member.presenceKey] = present;
    }
    return state;
  }

  // Replacing one meta by another sends both in one message, the new as join and the old as leave.
  // A first track only joins, and an untrack only leaves.
  function change(member: Member, next: Track | undefined): void {
    const room = rooms.get(member.topic);
    const before = room?.get(member);
    if (!room?.has(member) || (!before && !next)) return;
    room.set(member, next);
    tell(member.topic, next ? metasOf(member, next) : {}, before ? metasOf(member, before) : {});
  }

  return {
    join(member: Member): void {
      const room = rooms.get(member.topic) ?? new Map<Member, Track | undefined>();
      rooms.set(member.topic, room.set(member, undefined));
      if (member.watchesPresence) member.send('presence_state', stateOf(member.topic));
    },
    track(member: Member, meta: Record<string, unknown>): void {
      const present = [...(rooms.get(member.topic)?.values() ?? [])].filter(Boolean);
      if (present.length >= mostPresent) throw new Error('The room is full');
      change(member, { reference: randomUUID(), meta });
    },
    untrack: (member: Member) => change(member, undefined),
    leave(member: Member): void {
      // Has to come before the delete: a member no longer in the room is ignored, and the others
      // would not hear that it left.
      change(member, undefined);
      const room = rooms.get(member.topic);
      room?.delete(member);
      if (room?.size === 0) rooms.delete(member.topic);
    },
  };
}

export type Presence = ReturnType<typeof createPresence>;
