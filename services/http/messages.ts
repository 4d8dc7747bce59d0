import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream } from 'node:stream/web';
import { type BodyShare, readBody } from './bodies.ts';
import { Refusal } from './refusal.ts';

/** The request without its body, which stays unread. */
export function toHead(incoming: IncomingMessage, url: URL): Request {
  const method = incoming.method ?? 'GET';
  if (method === 'TRACE') throw new Refusal(405, 'not_allowed', 'Method not allowed');
  const headers = new Headers();
  for (const [name, value] of Object.entries(incoming.headersDistinct)) {
    for (const part of value ?? []) headers.append(name, part);
  }
  return new Request(url, { method, headers });
}

export async function withBody(
  head: Request,
  incoming: IncomingMessage,
  limit: number,
  share?: BodyShare,
): Promise<Request> {
  if (head.method === 'GET' || head.method === 'HEAD') return head;
  const body = await readBody(incoming, limit, share);
  return body.length ? new Request(head, { body }) : head;
}

export const toRequest = async (incoming: IncomingMessage, url: URL, bodyLimit: number) =>
  withBody(toHead(incoming, url), incoming, bodyLimit);

export async function sendResponse(response: Response, outgoing: ServerResponse): Promise<void> {
  const { body, headers, status } = response;
  outgoing.statusCode = status;
  headers.forEach((value, name) => {
    outgoing.setHeader(name, value);
  });
  // A file, read from the disk only as fast as the receiver takes it.
  if (body && headers.has('content-length')) return sendStream(body as ReadableStream, outgoing);
  const content = body ? Buffer.from(await response.arrayBuffer()) : undefined;
  if (content) outgoing.setHeader('content-length', content.length);
  outgoing.end(content);
}

async function sendStream(stream: ReadableStream, outgoing: ServerResponse): Promise<void> {
  try {
    await pipeline(stream, outgoing);
  } catch (error) {
    const hasLeft = (error as { code?: string }).code === 'ERR_STREAM_PREMATURE_CLOSE';
    if (!hasLeft) throw error;
  }
}

/**
 * Parsing holds up everybody, and takes time and memory by the number of values, not of bytes. Keys
 * take the longest, because each may be a new one.
 */
const limits = [
  { marks: /[,[{]/g, most: 2_000_000 },
  { marks: /"\s*:/g, most: 250_000 },
];

export async function readJsonText(request: Request): Promise<string> {
  const text = await request.text();
  for (const { marks, most } of limits) {
    marks.lastIndex = 0;
    for (let count = 0; text.length > most && marks.test(text); count++) {
      if (count > most) throw new Refusal(413, 'too_many_values', 'Too many values at once');
    }
  }
  return text;
}

export async function readJson(request: Request): Promise<Record<string, unknown>> {
  const text = await readJsonText(request);
  if (!text) return {};
  try {
    const value: unknown = JSON.parse(text);
    if (value && typeof value === 'object') return value as Record<string, unknown>;
  } catch {
    // Answered below like any other body that is no object.
  }
  throw new Refusal(400, 'bad_json', 'Could not parse request body as JSON');
}
