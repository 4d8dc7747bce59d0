import type { Server } from 'node:http';
import type { Socket } from 'node:net';
import { megabyte } from './bodies.ts';

/**
 * Bytes that may wait in memory until a caller's devices have read them. A whole school may share an
 * address, and each of its pages reads some lists at once.
 */
const mostUnread = 128 * megabyte;

/** Called after each answer or message; closes the caller's slowest connections beyond the limit. */
export type LimitUnread = (caller: string, socket: Socket) => void;

export function createUnreadLimit(server: Server, most = mostUnread): LimitUnread {
  const callers = new Map<Socket, string>();
  server.on('connection', (socket: Socket) => {
    socket.once('close', () => callers.delete(socket));
  });

  return (caller, socket) => {
    if (socket.destroyed || !socket.writableLength) return;
    callers.set(socket, caller);
    const slowestFirst = [...callers.keys()]
      .filter((one) => callers.get(one) === caller)
      .sort((one, other) => other.writableLength - one.writableLength);
    let unread = slowestFirst.reduce((sum, one) => sum + one.writableLength, 0);
    for (const slowest of slowestFirst) {
      if (unread <= most) return;
      unread -= slowest.writableLength;
      slowest.destroy();
    }
  };
}
