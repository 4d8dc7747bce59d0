/** The service sends a mail's link on with these marks when it is too old or was used before. */
export const isRefusedLink = ({ search, hash }: Pick<Location, 'search' | 'hash'>) =>
  /otp_expired|error_code=|error_description/.test(`${search} ${hash}`);

/** The page for a mail's link that led elsewhere; undefined for every other address. */
export function mailedPath({ pathname, search, hash }: Location): string | undefined {
  // That page explains its own refused links.
  if (pathname === '/email-confirmed' && isRefusedLink({ search, hash })) return undefined;
  const isRecovery =
    /type=recovery|otp_expired/.test(search + hash) || hash.includes('error_code=');
  if (isRecovery) {
    return pathname.startsWith('/reset-password') ? undefined : `/reset-password${search}${hash}`;
  }
  // The service leads to the start page when it doesn't know the asked one.
  return pathname === '/' && hash.includes('access_token=')
    ? `/email-confirmed${search}${hash}`
    : undefined;
}

/** The path of a link to the product's site that the phone opened with the app. */
export function appLinkPath(address: string, hosts: readonly string[]): string | undefined {
  const { hostname, pathname, search, hash } = new URL(address);
  return hosts.includes(hostname) ? `${pathname}${search}${hash}` : undefined;
}

/**
 * The path of a desktop link: `corvelle://settings/info` means `/settings/info`. Browsers disagree on
 * whether such an address has a host, so its text is taken.
 */
export function deepLinkPath(address: string): string | undefined {
  const { protocol, href } = new URL(address);
  if (protocol !== 'corvelle:') return undefined;
  const path = `/${href.slice(protocol.length).replace(/^\/+/, '')}`;
  return path.length > 1 && path.endsWith('/') ? path.slice(0, -1) : path;
}
