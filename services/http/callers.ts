import type { IncomingMessage } from 'node:http';
import { isIP } from 'node:net';

/** Without the name of the network card, which some addresses end in. */
const bare = (address = '') => address.trim().replace(/%.*/, '');

/**
 * The caller's network address. Each proxy appends whom it heard from: entries before those of our
 * own proxies are the caller's own words.
 */
export function addressOf({ socket, headers }: IncomingMessage, proxies: number): string {
  const forwarded = proxies ? String(headers['x-forwarded-for']).split(',').at(-proxies) : '';
  return isIP(bare(forwarded)) ? bare(forwarded) : bare(socket.remoteAddress);
}

const isLoopback = (address: string) => /^(127\.|::1$|::ffff:127\.)/.test(address);

const isLocalName = (host: string) => /^(localhost|127\.0\.0\.1|\[::1\])$/i.test(host);

/** A proxy that adds no header often still speaks HTTP/1.0, which no browser does. */
const isForwarded = ({ headers, httpVersion }: IncomingMessage) =>
  httpVersion === '1.0' ||
  Object.keys(headers).some((name) => /^(forwarded|via|x-real-ip|x-forwarded-.*)$/.test(name));

/**
 * True for a caller on this machine that also calls us by a name of this machine: a foreign page
 * whose own host name was pointed at us comes with that foreign name. Where we listen at one address
 * of the local network, a call from this machine comes from that same address.
 */
export function isThisMachine(incoming: IncomingMessage): boolean {
  const { remoteAddress = 'gone', localAddress = '' } = incoming.socket;
  const host = (incoming.headers.host ?? '').replace(/:\d+$/, '');
  return (
    (isLoopback(remoteAddress) || remoteAddress === localAddress) &&
    (isLocalName(host) || host.replace(/^\[|\]$/g, '') === localAddress) &&
    !isForwarded(incoming)
  );
}
