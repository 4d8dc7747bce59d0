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
  if (!text) return null;
  try {
    return JSON.parse(text);
  } catch {
    throw new Refusal(400, 'invalid_metadata', 'The metadata is no valid JSON');
  }
}

async function readForm(request: Request): Promise<Omit<Upload, 'replaces'>> {
  const form = await request.formData().catch(() => {
    throw new Refusal(400, 'invalid_request', 'The form could not be read');
  });
  const file = [...form.values()].find((value) => value instanceof File);
  if (!file) throw new Refusal(400, 'invalid_request', 'The form holds no file');
  const seconds = form.get('cacheControl');
  const metadata = form.get('metadata');
  return {
    content: Buffer.from(await file.arrayBuffer()),
    type: parseMediaType(file.type),
    cacheControl: /^\d+$/.test(String(seconds)) ? `max-age=${seconds}` : 'no-cache',
    userMetadata: parseMetadata(typeof metadata === 'string' ? metadata : null),
  };
}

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

export async function readUpload(request: Request): Promise<Upload> {
  const isForm = request.headers.get('content-type')?.startsWith('multipart/form-data');
  const upload = await (isForm ? readForm(request) : readRaw(request));
  return { ...upload, replaces: request.headers.get('x-upsert') === 'true' };
}
