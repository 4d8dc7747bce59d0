import { join } from 'node:path';
import { readToken, signToken } from '../auth/tokens.ts';
import { readJson } from '../http/messages.ts';
import { errorForms, Refusal } from '../http/refusal.ts';
import type { Call, Claims, Database, Service } from '../types.ts';
import { createDiskStore, createMemoryStore } from './files.ts';
import {
  findObject,
  needBucket,
  notFound,
  type ObjectPlace,
  removeObjects,
  type StorageRoom,
  storeObject,
  sweepFiles,
} from './objects.ts';
import { serveObject } from './serve.ts';
import { readUpload } from './upload.ts';

/** What the platform takes for a name; its parts are never empty, "." or "..". */
const nameCharacters = /^[\w/!\-.*'() &$@=;:+,?]{1,1024}$/;

function placeOf(path: string): ObjectPlace {
  const cut = path.indexOf('/');
  const place = { bucket: path.slice(0, cut), name: path.slice(cut + 1) };
  const parts = place.name.split('/');
  if (cut > 0 && nameCharacters.test(place.name) && !parts.some((part) => /^\.{0,2}$/.test(part))) {
    return place;
  }
  throw new Refusal(400, 'InvalidKey', `Invalid key: ${cut > 0 ? place.name : path}`);
}

function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    throw new Refusal(400, 'InvalidKey', `Invalid key: ${path}`);
  }
}

const isLink = /^\/object\/(public|sign)\//;

/** Public addresses and signed links are opened without a key. */
export const isStorageLink = (method: string, path: string) =>
  (method === 'GET' || method === 'HEAD') && isLink.test(path);

async function upload(room: StorageRoom, { request, claims }: Call, path: string) {
  const place = placeOf(path);
  const { id } = await storeObject(room, claims, place, await readUpload(request));
  return { Id: id, Key: `${place.bucket}/${place.name}` };
}

async function signPath(room: StorageRoom, claims: Claims, path: string, seconds: number) {
  const place = placeOf(path);
  const object = await room.database.asCaller(claims, (sql) => findObject(sql, place));
  if (!object) throw notFound();
  const token = signToken(room.key, { url: path, exp: Date.now() / 1000 + seconds });
  return `/object/sign/${path}?token=${token}`;
}

async function sign(room: StorageRoom, { request, claims }: Call, path: string) {
  const { expiresIn, paths } = await readJson(request);
  const seconds = Number(expiresIn);
  if (!(seconds > 0)) throw new Refusal(400, 'invalid_request', 'expiresIn must be above 0');
  if (path.includes('/')) return { signedURL: await signPath(room, claims, path, seconds) };

  if (!Array.isArray(paths)) throw new Refusal(400, 'invalid_request', 'paths must be a list');
  return Promise.all(
    paths.map(async (name) => {
      const signedURL = await signPath(room, claims, `${path}/${name}`, seconds).catch(() => null);
      const error = signedURL
        ? null
        : 'Either the object does not exist or you do not have access to it';
      return { error, path: name, signedURL };
    }),
  );
}

async function remove(room: StorageRoom, { request, claims }: Call, bucket: string) {
  const { prefixes } = await readJson(request);
  if (!Array.isArray(prefixes))
    throw new Refusal(400, 'invalid_request', 'prefixes must be a list');
  await needBucket(room.database, bucket);
  return removeObjects(room, claims, bucket, prefixes.map(String));
}

async function isOpenTo(room: StorageRoom, kind: string, path: string, token: string | null) {
  if (kind === 'public') return (await needBucket(room.database, placeOf(path).bucket)).public;
  const proof = readToken(room.key, token ?? '');
  if (proof && proof !== 'expired' && proof.url === path) return true;
  throw new Refusal(
    400,
    'InvalidJWT',
    proof === 'expired' ? 'The link has expired' : 'Invalid link',
  );
}

async function download(room: StorageRoom, { request, claims, query }: Call, path: string) {
  const [, kind = '', linked = ''] = /^(public|sign)\/(.*)$/.exec(path) ?? [];
  const place = placeOf(linked || path.replace(/^authenticated\//, ''));
  if (linked && !(await isOpenTo(room, kind, linked, query.get('token')))) throw notFound();
  const object = linked
    ? await room.database.asPlatform((sql) => findObject(sql, place))
    : await room.database.asCaller(claims, (sql) => findObject(sql, place));
  if (!object) throw notFound();
  return serveObject(room.files, object, request, query.get('download'));
}

function answer(room: StorageRoom, call: Call): Promise<unknown> {
  const { method } = call.request;
  const path = decode(call.path);
  const object = path.startsWith('/object/') ? path.slice('/object/'.length) : '';
  if (object && (method === 'GET' || method === 'HEAD')) return download(room, call, object);
  if (object && method === 'DELETE') return remove(room, call, object);
  if (method === 'POST' && object.startsWith('sign/')) return sign(room, call, object.slice(5));
  if (method === 'POST' && !/^(list|list-v2|move|copy|upload|info)(\/|$)/.test(object) && object) {
    return upload(room, call, object);
  }
  if (method === 'PUT' && object) {
    call.request.headers.set('x-upsert', 'true');
    return upload(room, call, object);
  }
  throw new Refusal(404, 'not_found', `${method} ${path} is not available`);
}

/** The platform says 400 over HTTP and the exact status in the body. */
function refuse(error: unknown): Response {
  if (!(error instanceof Refusal)) throw error;
  const status = error.status === 413 ? 413 : 400;
  return Response.json(errorForms.storage(error), { status });
}

export async function createStorage(place: {
  database: Database;
  key: Buffer;
  dataDir: string | undefined;
}): Promise<{ service: Service; close: () => void }> {
  const { database, key, dataDir } = place;
  const files = dataDir ? await createDiskStore(join(dataDir, 'files')) : createMemoryStore();
  const room: StorageRoom = { database, key, files };

  const sweep = () => sweepFiles(room).catch(console.error);
  const timer = setInterval(sweep, 15 * 60_000);
  if (dataDir) sweep();

  const service: Service = async (call) => {
    try {
      const result = await answer(room, call);
      return result instanceof Response ? result : Response.json(result);
    } catch (error) {
      return refuse(error);
    }
  };
  return { service, close: () => clearInterval(timer) };
}
