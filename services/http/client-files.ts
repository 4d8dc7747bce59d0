/*
 * Answers GET and HEAD requests with the files of one folder. The handler decodes the path, tries
 * its candidates in order and loads the first that is a file into an entry kept in memory. From
 * that entry it answers 304, the plain body or a compressed one. An entry serves until the file's
 * modification time differs, and its headers and compressed bodies are replaced along with it.
 */
import { createHash } from 'node:crypto';
import { readFile, realpath, stat } from 'node:fs/promises';
import { extname, join, posix } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

/**
 * Keys are lower case and matched exactly; an extension not listed is sent as
 * application/octet-stream, which also keeps it from being compressed.
 */
const types: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.webmanifest': 'application/manifest+json; charset=utf-8',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.xml': 'application/xml; charset=utf-8',
};

const compressors = {
  br: (body: Buffer) =>
    promisify(brotliCompress)(body, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }),
  gzip: (body: Buffer) => promisify(gzip)(body, { level: 9 }),
};
type Encoding = keyof typeof compressors;

interface StoredFile {
  place: string;
  changedAt: number;
  body: Buffer;
  headers: Record<string, string>;
  /**
   * Promises rather than buffers, so that requests arriving while a body is being compressed wait
   * for the same work.
   */
  compressed: Partial<Record<Encoding, Promise<Buffer>>>;
}

/** The build writes each page's policy into it; only a header can forbid framing as well. */
function contentPolicy(html: string): string {
  // The capture ends at the first double quote, so a policy may hold single-quoted words such as
  // 'self'. A page without this exact tag gets the default below.
  const own = html.match(/<meta http-equiv="Content-Security-Policy" content="([^"]*)"/)?.[1];
  return `${own ?? "default-src 'self'"}; frame-ancestors 'none'`;
}

function headersOf(path: string, body: Buffer): Record<string, string> {
  // Under /assets/, a name ending in a hyphen or dot, eight or more word characters or hyphens,
  // and an extension counts as hashed: /assets/index-B1c2D3e4.js is kept for a year,
  // /assets/logo.png is asked for again each time.
  const isHashed = /\/assets\/.*[-.][\w-]{8,}\.\w+$/.test(path);
  // The tag is weak because one tag, made from the plain body, stands for the compressed forms
  // too.
  return {
    'content-type': types[extname(path)] ?? 'application/octet-stream',
    'cache-control': isHashed ? 'public, max-age=31536000, immutable' : 'no-cache',
    etag: `W/"${createHash('sha256').update(body).digest('base64url').slice(0, 22)}"`,
    vary: 'accept-encoding',
    'x-content-type-options': 'nosniff',
    'referrer-policy': 'strict-origin-when-cross-origin',
    ...(path.endsWith('.html') && { 'content-security-policy': contentPolicy(body.toString()) }),
  };
}

/** A path without an extension is a page: its own document, else the application's. */
function candidates(pathname: string): string[] {
  // A dot in the last segment decides: /recipes/7 tries /recipes/7/index.html, /app.html and
  // /index.html, while a missing /logo.png ends as 404 and not as a page.
  if (extname(pathname)) return [pathname];
  return [join(pathname, 'index.html'), '/app.html', '/index.html'];
}

/**
 * Decoding comes before the check, so that %2e%2e is seen as two dots. Only a whole segment of two
 * dots is refused; a name like a..b passes. Undefined becomes a 404.
 */
function decodePath(pathname: string): string | undefined {
  try {
    const path = decodeURIComponent(pathname);
    return /\0|\\|(^|\/)\.\.(\/|$)/.test(path) ? undefined : posix.normalize(path);
  } catch {
    // Malformed escapes such as %zz make decodeURIComponent throw.
    return undefined;
  }
}

const compressible = /^(text|application\/(json|manifest|xml)|image\/(svg|x-icon))/;

/**
 * Undefined means the plain body: for fewer than 1000 bytes, for types outside the pattern, or
 * when neither encoding is named. Brotli wins when both are.
 */
function encodingFor(file: StoredFile, accepted: string): Encoding | undefined {
  if (file.body.length < 1000 || !compressible.test(file.headers['content-type'] ?? ''))
    return undefined;
  if (/\bbr\b/.test(accepted)) return 'br';
  return /\bgzip\b/.test(accepted) ? 'gzip' : undefined;
}

/** The build has compressed the files more tightly than there is time for here. */
async function compressedByBuild({ place, changedAt }: StoredFile): Promise<Buffer | undefined> {
  try {
    const { mtimeMs } = await stat(`${place}.br`);
    // A .br file older than its source belongs to an earlier content and is passed over; equal
    // times count as current.
    return mtimeMs >= changedAt ? await readFile(`${place}.br`) : undefined;
  } catch {
    return undefined;
  }
}

async function compress(file: StoredFile, encoding: Encoding): Promise<Buffer> {
  const ready = encoding === 'br' ? await compressedByBuild(file) : undefined;
  return ready ?? compressors[encoding](file.body);
}

export function createClientFiles(folder: string): (request: Request) => Promise<Response> {
  const files = new Map<string, StoredFile>();

  // The file is looked up on the disk at each request, so a changed file is picked up without a
  // restart, and a deleted one is not found although its entry remains.
  async function load(path: string): Promise<StoredFile | undefined> {
    const place = join(folder, path);
    const found = await stat(place).catch(() => undefined);
    if (!found?.isFile()) return undefined;
    // One entry for a file, however its path is spelled.
    const key = await realpath(place);
    const known = files.get(key);
    if (known?.changedAt === found.mtimeMs) return known;
    const body = await readFile(place);
    const headers = headersOf(path, body);
    // The time was taken before the body was read. If the file changes in between, the entry holds
    // the older time and the next request loads it again.
    const file = { place, changedAt: found.mtimeMs, body, headers, compressed: {} };
    files.set(key, file);
    return file;
  }

  async function find(pathname: string): Promise<StoredFile | undefined> {
    for (const path of candidates(pathname)) {
      const file = await load(path);
      if (file) return file;
    }
    return undefined;
  }

  return async (request) => {
    if (request.method !== 'GET' && request.method !== 'HEAD') {
      return new Response('Method not allowed', { status: 405, headers: { allow: 'GET, HEAD' } });
    }
    const path = decodePath(new URL(request.url).pathname);
    const file = path && (await find(path));
    if (!file) return new Response('Not found', { status: 404 });

    const { headers } = file;
    // Only the exact tag matches; a header listing several tags gets the full answer.
    if (request.headers.get('if-none-match') === headers.etag) {
      return new Response(null, { status: 304, headers });
    }
    const encoding = encodingFor(file, request.headers.get('accept-encoding') ?? '');
    if (!encoding) return new Response(new Uint8Array(file.body), { headers });
    // Nothing is awaited between the check and the assignment, so each encoding of an entry is
    // started once.
    file.compressed[encoding] ??= compress(file, encoding);
    const body = await file.compressed[encoding];
    return new Response(new Uint8Array(body), {
      headers: { ...headers, 'content-encoding': encoding },
    });
  };
}
