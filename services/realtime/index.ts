import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { checkKey } from '../http/gate.ts';
import type { Database } from '../types.ts';
import { connect } from './connection.ts';
import { createFeeds } from './feeds.ts';
import { createPresence } from './presence.ts';

/** A device that went away without a word leaves its rooms after two of these. */
const pingSeconds = 30;

export interface Realtime {
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer, query: URLSearchParams): void;
  close(): Promise<void>;
}

export function createRealtime(database: Database, key: Buffer): Realtime {
  const server = new WebSocketServer({
    noServer: true,
    maxPayload: 64 * 1024,
    // Others get their turn between two messages of one socket.
    allowSynchronousEvents: false,
  });
  const feeds = createFeeds(database);
  const context = { feeds, presence: createPresence(), key };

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
        socket.end('HTTP/1.1 401 Unauthorized\r\nConnection: close\r\nContent-Length: 0\r\n\r\n');
        return;
      }
      server.handleUpgrade(request, socket, head, (client) => {
        client.on('pong', () => silent.delete(client));
        connect(client, query.get('vsn'), context);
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
