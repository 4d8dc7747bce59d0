import type { IncomingMessage, Server } from 'node:http';
import type { AddressInfo } from 'node:net';

function localUrl(host: string, port: number): string {
  if (['0.0.0.0', '::', 'localhost'].includes(host)) return `http://127.0.0.1:${port}`;
  return `http://${host.includes(':') ? `[${host}]` : host}:${port}`;
}

/** Gives the address under which this machine reaches the server. */
export function listen(server: Server, port: number, host: string): Promise<string> {
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    // By name it could turn out to be ::1 alone.
    server.listen(port, host === 'localhost' ? '127.0.0.1' : host, () =>
      resolve(localUrl(host, (server.address() as AddressInfo).port)),
    );
  });
}

/** Answers under way get a moment to finish. */
export async function closeServer(server: Server): Promise<void> {
  const impatience = setTimeout(() => server.closeAllConnections(), 2000);
  await new Promise((resolve) => {
    server.close(resolve);
    server.closeIdleConnections();
  });
  clearTimeout(impatience);
}

/** Whatever a caller sends as its path becomes one: nothing in it can name another host, or fail. */
export const urlOf = ({ url = '' }: IncomingMessage) =>
  new URL(`http://localhost/${url.replace('/', '')}`);
