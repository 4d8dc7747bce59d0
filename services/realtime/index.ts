import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { callerAt, createLimit } from '../auth/limits.ts';
import { addressOf } from '../http/callers.ts';
import { checkKey } from '../http/gate.ts';
import type { LimitUnread } from '../http/unread.ts';
import type { Database } from '../types.ts';
import { connect } from './connection.ts';
import { createFeeds } from './feeds.ts';
import { createPresence } from './presence.ts';

/** A device that went away without a word leaves its rooms after two of these. */
const pingSeconds = 30;

/** Each open tab has one, and a whole school may share an address. */
const mostSocketsOfOneCaller = 200;

const refuse = (socket: Duplex, status: string) =>
  void socket.end(`HTTP/1.1 ${status}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`, () =>
    socket.destroy(),
  );

export interface Realtime {
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer, query: URLSearchParams): void;
  close(): Promise<void>;
}

export function createRealtime(place: {
  database: Database;
  key: Buffer;
  proxies: number;
  limitUnread: LimitUnread;
}): Realtime {
  const { database, key, proxies, limitUnread } = place;
  const server = new WebSocketServer({
    noServer: true,
    maxPayload: 64 * 1024,
    // Handles one message per turn of the event loop, so that a busy socket doesn't block the others.
    allowSynchronousEvents: false,
  });
  const feeds = createFeeds(database);
  const context = {
    feeds,
    presence: createPresence(),
    key,
    // After a restart all pages of a school join their channels again at once.
    joins: createLimit(3000, 60),
    // Each of them is sent to everybody in the room.
    announcements: createLimit(100, 30),
  };

  const callers = new WeakMap<WebSocket, string>();
  const silent = new WeakSet<WebSocket>();
  const timer = setInterval(() => {
    for (const socket of server.clients) {
      if (silent.has(socket)) socket.terminate();
      silent.add(socket);
      socket.ping();
    }
  }, pingSeconds * 1000);

  return {
    upgrade(request, socket, head, query) {
      try {
        checkKey(query.get('apikey'));
      } catch {
        return refuse(socket, '401 Unauthorized');
      }
      const caller = callerAt(addressOf(request, proxies));
      const open = [...server.clients].filter((client) => callers.get(client) === caller);
      if (open.length >= mostSocketsOfOneCaller) return refuse(socket, '429 Too Many Requests');
      server.handleUpgrade(request, socket, head, (client) => {
        callers.set(client, caller);
        client.on('pong', () => silent.delete(client));
        const onSent = () => limitUnread(caller, request.socket);
        connect(client, query.get('vsn'), { ...context, caller, onSent });
      });
    },
    async close() {
      clearInterval(timer);
      for (const socket of server.clients) socket.terminate();
      server.close();
      await feeds.close();
    },
  };
}
