const fallbackType = 'application/octet-stream';

/** Types that a browser shows without running anything in them. */
const harmless = new Set([
  ...['jpeg', 'png', 'webp', 'gif', 'avif', 'heic', 'heif', 'bmp'].map((kind) => `image/${kind}`),
  ...['mpeg', 'mp4', 'ogg', 'wav', 'webm'].map((kind) => `audio/${kind}`),
  ...['mp4', 'ogg', 'quicktime', 'webm'].map((kind) => `video/${kind}`),
  'application/pdf',
  'text/plain',
]);

/**
 * One type, and at most its character set. Of a header that lists several, browsers take the last:
 * nothing of the sender's own wording may be kept.
 */
export function parseMediaType(header: string | null): string {
  const text = header?.trim().toLowerCase() ?? '';
  const type = /^([\w.+-]+\/[\w.+-]+)\s*(;|$)/.exec(text)?.[1];
  const charset = /;\s*charset="?([\w-]{1,40})"?\s*(;|$)/.exec(text)?.[1];
  if (!type) return fallbackType;
  return charset ? `${type};charset=${charset}` : type;
}

export const isHarmless = (parsed: string) => harmless.has(parsed.split(';')[0] ?? '');
