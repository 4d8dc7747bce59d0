import { hostname, networkInterfaces } from 'node:os';
import { posix } from 'node:path';
import { unescape as unescapeUrl } from 'node:querystring';

export interface Site {
  /** The address that links in mails lead to. */
  url: string;
  /** Whether people also open it by the other names and addresses of this machine, on a network at home. */
  hasOtherNames: boolean;
  /** Further beginnings of addresses that a link may lead to: phone and desktop apps. */
  appUrls: string[];
  /** Beginnings of the paths that are no pages of the application. */
  servicePaths: string[];
}

/**
 * The names of this machine, not what a request calls it: a link carries a session, and a forged
 * Host header must not send it elsewhere.
 */
function ownNames(): Set<string> {
  const addresses = Object.values(networkInterfaces())
    .flatMap((list) => list ?? [])
    .map(({ address, family }) => (family === 'IPv6' ? `[${address}]` : address));
  return new Set(['localhost', '127.0.0.1', '[::1]', hostname().toLowerCase(), ...addresses]);
}

/** What users have stored is served there. Read as generously as a proxy in front might read it. */
function isServicePath({ pathname }: URL, { servicePaths }: Site): boolean {
  const path = posix.normalize(unescapeUrl(pathname).replaceAll('\\', '/')).toLowerCase();
  return servicePaths.some((beginning) => `${path}/`.startsWith(`${beginning}/`));
}

function isOwn({ origin, protocol, port, hostname }: URL, site: Site): boolean {
  const home = new URL(site.url);
  const isOtherName = protocol === 'http:' && port === home.port && ownNames().has(hostname);
  return origin === home.origin || (site.hasOtherNames && isOtherName);
}

const isApp = (target: URL, site: Site) =>
  !isServicePath(target, site) &&
  site.appUrls.some((url) => {
    const app = new URL(url);
    return target.protocol === app.protocol && target.host === app.host;
  });

/**
 * Where a link leads: into an app that asked for it, else to the page that is made for it. Any other
 * page would use it up, and whoever knows the address can ask for the mail.
 */
export function redirectTarget(asked: string | null, type: string, site: Site): string {
  const page = type === 'recovery' ? '/reset-password' : '/email-confirmed';
  const target = new URL(asked && URL.canParse(asked) ? asked : site.url);
  if (isOwn(target, site)) return new URL(page, target.origin).href;
  return isApp(target, site) ? target.href : new URL(page, site.url).href;
}

export function redirectWith(target: string, fields: Record<string, string>): Response {
  const url = new URL(target);
  url.hash = new URLSearchParams(fields).toString();
  return new Response(null, {
    status: 303,
    headers: { location: url.href, 'cache-control': 'no-store', 'referrer-policy': 'no-referrer' },
  });
}
