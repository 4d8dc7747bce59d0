import type { FileStore } from './files.ts';
import { isHarmless, parseMediaType } from './mediaTypes.ts';
import type { StoredObject } from './objects.ts';

/** The client library encodes the wanted name twice when it makes a signed link. */
function readName(name: string): string {
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}

function disposition(type: string, wanted: string | null): string | undefined {
  if (wanted === null) return isHarmless(type) ? undefined : 'attachment';
  if (!wanted) return 'attachment';
  const name = readName(wanted);
  return `attachment; filename*=UTF-8''${encodeURIComponent(name).replace(/['()*]/g, escape)}`;
}

export async function serveObject(
  files: FileStore,
  { version, metadata, updatedAt }: StoredObject,
  request: Request,
  /** The wanted file name of a download, "" for the object's own, null to show it. */
  downloadName: string | null,
): Promise<Response> {
  // Again, because rows may be older than the parsing of uploads.
  const type = parseMediaType(metadata.mimetype);
  const attachment = disposition(type, downloadName);
  const headers = new Headers({
    'content-type': type,
    'cache-control': metadata.cacheControl,
    etag: metadata.eTag,
    'last-modified': new Date(updatedAt).toUTCString(),
    'x-content-type-options': 'nosniff',
    ...(attachment && { 'content-disposition': attachment }),
    // A browser refuses to show a PDF inside a sandbox, and needs none for it.
    ...(!isHarmless(type) && { 'content-security-policy': "default-src 'none'; sandbox" }),
  });
  if (request.headers.get('if-none-match') === metadata.eTag) {
    return new Response(null, { status: 304, headers });
  }
  headers.set('content-length', String(metadata.size));
  const body = request.method === 'HEAD' ? null : await files.read(version);
  return new Response(body as BodyInit | null, { headers });
}
