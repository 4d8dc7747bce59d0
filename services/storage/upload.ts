/*
 * Turns the body of an upload request into an `Upload`, whether it is a multipart form or the bare
 * content with its details in headers. `readUpload` chooses by content type, and both readers give
 * the same fields, with the media type parsed and the metadata decoded from JSON. The whole body
 * is held in memory, and a form is cut into parts by `splitForm`, within fixed limits on parts and
 * lengths.
 */
import { Refusal } from '../http/refusal.ts';
import { parseMediaType } from './mediaTypes.ts';

export interface Upload {
  content: Buffer;
  type: string;
  cacheControl: string;
  replaces: boolean;
  userMetadata: unknown;
}

function parseMetadata(text: string | null): unknown {
  // A missing header and a missing or empty form field all end here as null.
  if (!text) return null;
  try {
    return JSON.parse(text);
  } catch {
    throw new Refusal(400, 'invalid_metadata', 'The metadata is no valid JSON');
  }
}

const badForm = () => new Refusal(400, 'invalid_request', 'The form could not be read');

/** A file, and the two fields that the client library sends with it. */
const mostParts = 10;
/** Bytes of a field, and of the lines before a part's content. */
const longestText = 16 * 1024;
/** As the standard says. Searching a file for a mark of thousands of characters takes minutes. */
const longestBoundary = 70;

interface Part {
  head: string;
  content: Buffer;
}

/** `Request.formData` holds up everybody for seconds when a form has thousands of empty parts. */
function splitForm(body: Buffer, contentType: string): Part[] {
  const boundary = /boundary="?([^";]+)/i.exec(contentType)?.[1];
  if (!boundary || boundary.length > longestBoundary) throw badForm();
  const mark = `--${boundary}`;
  if (!body.subarray(0, mark.length).equals(Buffer.from(mark))) throw badForm();
  const parts: Part[] = [];
  let start = mark.length;
  // Each round starts right after a mark. With the boundary `b`, the body
  // `--b\r\nh\r\n\r\nme\r\n--b--` starts at 3, has `headEnd` 6 and `end` 12, so the content is
  // bytes 10 to 12, `me`. The next start is 12 + 2 + 3 = 17, where `--` ends the loop.
  while (body.toString('latin1', start, start + 2) === '\r\n') {
    const headEnd = body.indexOf('\r\n\r\n', start);
    // Includes the line break before the mark, which belongs to the mark and not to the content.
    const end = body.indexOf(`\r\n${mark}`, headEnd + 4);
    const isWhole = headEnd > 0 && end > 0;
    // `indexOf` gives -1 for a form that breaks off. The count is checked before the push, so a
    // tenth part passes and an eleventh is refused.
    if (!isWhole || headEnd - start > longestText || parts.length === mostParts) throw badForm();
    parts.push({
      head: body.toString('utf8', start, headEnd),
      content: body.subarray(headEnd + 4, end),
    });
    start = end + 2 + mark.length;
  }
  return parts;
}

async function readForm(request: Request): Promise<Omit<Upload, 'replaces'>> {
  const body = Buffer.from(await request.arrayBuffer());
  const parts = splitForm(body, request.headers.get('content-type') ?? '');
  // The file is known by having a file name; its field name does not matter.
  const file = parts.find(({ head }) => /; *filename=/i.test(head));
  if (!file) throw new Refusal(400, 'invalid_request', 'The form holds no file');
  const field = (name: string) => {
    // The `; ` in front keeps a file called `metadata` from passing for the field: `;
    // filename="metadata"` does not contain `; name="metadata"`.
    const content = parts.find(({ head }) => head.includes(`; name="${name}"`))?.content;
    if (content && content.length > longestText) throw badForm();
    return content?.toString() ?? '';
  };
  // Only digits are taken: `60` becomes `max-age=60`, anything else `no-cache`, so no other text
  // of the field gets into a header.
  const seconds = field('cacheControl');
  return {
    content: file.content,
    type: parseMediaType(/^content-type:(.*)$/im.exec(file.head)?.[1] ?? null),
    cacheControl: /^\d+$/.test(seconds) ? `max-age=${seconds}` : 'no-cache',
    userMetadata: parseMetadata(field('metadata')),
  };
}

/**
 * Here the metadata is JSON in base64, since a header cannot carry every character.
 */
async function readRaw(request: Request): Promise<Omit<Upload, 'replaces'>> {
  const { headers } = request;
  const metadata = headers.get('x-metadata');
  return {
    content: Buffer.from(await request.arrayBuffer()),
    type: parseMediaType(headers.get('content-type')),
    cacheControl: headers.get('cache-control') ?? 'no-cache',
    userMetadata: parseMetadata(metadata && Buffer.from(metadata, 'base64').toString()),
  };
}

export const replacesObject = ({ method, headers }: Request) =>
  method === 'PUT' || headers.get('x-upsert') === 'true';

export async function readUpload(request: Request): Promise<Upload> {
  // A request without a content type is read as bare content.
  const isForm = request.headers.get('content-type')?.startsWith('multipart/form-data');
  const upload = await (isForm ? readForm(request) : readRaw(request));
  return { ...upload, replaces: replacesObject(request) };
}
