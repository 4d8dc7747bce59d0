/** Whether the sign-in service has refused a mail's link as too old or used, which it notes in the address. */
export const isRefusedLink = ({ search, hash }: Pick<Location, 'search' | 'hash'>) =>
  /otp_expired|error_code=|error_description/.test(`${search} ${hash}`);

/** The address where a mail's link belongs, if the service has led it to another page; otherwise undefined. */
export function mailedPath({ pathname, search, hash }: Location): string | undefined {
  // `/email-confirmed` explains its refused links itself.
  if (pathname === '/email-confirmed' && isRefusedLink({ search, hash })) return undefined;
  const isRecovery =
    /type=recovery|otp_expired/.test(search + hash) || hash.includes('error_code=');
  if (isRecovery) {
    return pathname.startsWith('/reset-password') ? undefined : `/reset-password${search}${hash}`;
  }
  // The service leads to the start page if it doesn't know the page that the link asks for.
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
 * whether `settings` is the host of such an address, so the path is cut out of the text.
 */
export function deepLinkPath(address: string): string | undefined {
  const { protocol, href } = new URL(address);
  if (protocol !== 'corvelle:') return undefined;
  const path = `/${href.slice(protocol.length).replace(/^\/+/, '')}`;
  return path.length > 1 && path.endsWith('/') ? path.slice(0, -1) : path;
}
