const ownOrigin = () => globalThis.location?.origin ?? 'http://localhost';

/** Only http and https addresses, relative ones included, may become links or pictures. */
export function isSafeHttpUrl(url: unknown): url is string {
  if (typeof url !== 'string' || url.trim() === '') return false;
  try {
    const { protocol } = new URL(url.trim(), ownOrigin());
    return protocol === 'http:' || protocol === 'https:';
  } catch {
    return false;
  }
}

/** The path inside the app that an address means, if it stays on this site. */
export function inAppPath(address: unknown): string | undefined {
  if (typeof address !== 'string' || !address.trim().startsWith('/')) return undefined;
  try {
    const { origin, pathname, search, hash } = new URL(address.trim(), ownOrigin());
    // Two slashes at the start would name another host to the router.
    return origin === ownOrigin() && !pathname.startsWith('//')
      ? `${pathname}${search}${hash}`
      : undefined;
  } catch {
    return undefined;
  }
}

/**
 * The one way out for addresses that came from a row, a push message or a link: paths go to the
 * router, web addresses to a new tab, anything else nowhere. Says whether something was opened.
 */
export function openTarget(address: unknown, navigate: (path: string) => void): boolean {
  const path = inAppPath(address);
  if (path) navigate(path);
  else if (isSafeHttpUrl(address)) {
    window.open(address.trim(), '_blank', 'noopener,noreferrer');
  } else return false;
  return true;
}

export function sanitizeText(value: unknown, maxLength = 1000): string {
  if (typeof value !== 'string') return '';
  return value.replaceAll('\0', '').trim().slice(0, maxLength);
}

/** Commas are thousands separators: "1,250.50" is 1250.5 and "12,5" is 125. */
export function sanitizeNumber(
  value: unknown,
  min = Number.NEGATIVE_INFINITY,
  max = Number.POSITIVE_INFINITY,
  fallback = 0,
): number {
  if (value === undefined || value === null || value === '') return fallback;
  const number =
    typeof value === 'number' ? value : Number.parseFloat(String(value).replaceAll(',', ''));
  return Number.isFinite(number) ? Math.min(max, Math.max(min, number)) : fallback;
}
