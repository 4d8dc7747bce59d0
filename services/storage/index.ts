/*
 * Answers the HTTP calls of object storage: uploads, downloads, signed links and removals.
 * `createStorage` chooses the file store and gives back functions that share one `StorageContext`.
 * For an upload, `admit` tries the right to write while the body is still unread; `service` then
 * lets `answer` pick a handler by method and decoded path. Handlers throw a `Refusal` to say no,
 * and `refuse` turns it into a JSON response. A timer sweeps leftover contents until `close`.
 */
import { join } from 'node:path';
import { readToken, signToken } from '../auth/tokens.ts';
import { readJson } from '../http/messages.ts';
import { errorForms, isBadValue, Refusal } from '../http/refusal.ts';
import type { Call, Claims, Database, Service } from '../types.ts';
import { createDiskStore, createMemoryStore } from './files.ts';
import {
  findObject,
  needBucket,
  needUploadRight,
  notFound,
  type ObjectPlace,
  removeObjects,
  type StorageContext,
  storeObject,
  sweepFiles,
} from './objects.ts';
import { serveObject } from './serve.ts';
import { readUpload, replacesObject } from './upload.ts';

/** What the platform takes for a name; its parts are never empty, "." or "..". */
const nameCharacters = /^[\w/!\-.*'() &$@=;:+,?]{1,1024}$/;

/**
 * Splits at the first slash: `papers/ana/notes.md` gives the bucket `papers` and the name
 * `ana/notes.md`. Without a slash `cut` is -1, and with one in front it is 0; both are refused,
 * with the whole path in the message.
 */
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

async function upload(context: StorageContext, { request, claims }: Call, path: string) {
  const place = placeOf(path);
  const { id } = await storeObject(context, claims, place, await readUpload(request));
  return { Id: id, Key: `${place.bucket}/${place.name}` };
}

const mostSigned = 1000;
const mostRemoved = 10_000;

function readNames(list: unknown, field: string, most: number): string[] {
  if (Array.isArray(list) && list.length <= most && list.every((one) => typeof one === 'string')) {
    return list;
  }
  throw new Refusal(400, 'invalid_request', `${field} must be a list of at most ${most} names`);
}

/**
 * Takes 60 and "60" alike, and fractions too. Other types count as 0 and NaN fails the comparison,
 * so they are refused, as is Infinity.
 */
function readSeconds(value: unknown): number {
  const seconds = typeof value === 'number' || typeof value === 'string' ? Number(value) : 0;
  if (seconds > 0 && Number.isFinite(seconds)) return seconds;
  throw new Refusal(400, 'invalid_request', 'expiresIn must be above 0');
}

/** The links of those objects that the caller may see, by name. */
async function signNames(
  { database, key }: StorageContext,
  claims: Claims,
  bucket: string,
  names: string[],
  seconds: number,
): Promise<Map<string, string>> {
  // This runs with the caller's rights, so a row hidden from them yields no link. Names that the
  // platform does not take are dropped before the query and end up without a link as well.
  const found = await database.asCaller(claims, (sql) =>
    sql<{ name: string }>(
      'select name from storage.objects where bucket_id = $1 and name = any($2::text[])',
      [bucket, names.filter((name) => nameCharacters.test(name))],
    ),
  );
  // In seconds: at 1,000,000 ms, a link for 60 seconds gets 1000 + 60 = 1060. The token also holds
  // `url`, which `isOpenTo` compares with the path that is opened.
  const exp = Date.now() / 1000 + seconds;
  const linkTo = (url: string) => `/object/sign/${url}?token=${signToken(key, { url, exp })}`;
  return new Map(found.map(({ name }) => [name, linkTo(`${bucket}/${name}`)]));
}

async function sign(context: StorageContext, { request, claims }: Call, path: string) {
  const { expiresIn, paths } = await readJson(request);
  const seconds = readSeconds(expiresIn);
  // A slash means one object, whose absence fails the whole call. A bare bucket means a list in
  // the body, where each name gets its own error.
  if (path.includes('/')) {
    const { bucket, name } = placeOf(path);
    const signedURL = (await signNames(context, claims, bucket, [name], seconds)).get(name);
    if (!signedURL) throw notFound();
    return { signedURL };
  }

  const names = readNames(paths, 'paths', mostSigned);
  const links = await signNames(context, claims, path, names, seconds);
  // Goes through the names asked for, not the rows found, which keeps their order and repeats.
  return names.map((name) => ({
    error: links.has(name)
      ? null
      : 'Either the object does not exist or you do not have access to it',
    path: name,
    signedURL: links.get(name) ?? null,
  }));
}

async function remove(context: StorageContext, { request, claims }: Call, bucket: string) {
  const names = readNames((await readJson(request)).prefixes, 'prefixes', mostRemoved);
  // Without this, an unknown bucket would look like a removal that found nothing.
  await needBucket(context.database, bucket);
  return removeObjects(context, claims, bucket, names);
}

async function isOpenTo(context: StorageContext, kind: string, path: string, token: string | null) {
  if (kind === 'public') return (await needBucket(context.database, placeOf(path).bucket)).public;
  const proof = readToken(context.key, token ?? '');
  // A token opens just the path it was signed for: one for `papers/a.txt` fails on `papers/b.txt`.
  if (proof && proof !== 'expired' && proof.url === path) return true;
  throw new Refusal(
    400,
    'InvalidJWT',
    proof === 'expired' ? 'The link has expired' : 'Invalid link',
  );
}

async function download(context: StorageContext, { request, claims, query }: Call, path: string) {
  const [, kind = '', linked = ''] = /^(public|sign)\/(.*)$/.exec(path) ?? [];
  const place = placeOf(linked || path.replace(/^authenticated\//, ''));
  if (linked && !(await isOpenTo(context, kind, linked, query.get('token')))) throw notFound();
  // By now a link has proved itself or its bucket is public, so the row is read with the
  // platform's rights; a link has no need of a caller who may see it.
  const object = linked
    ? await context.database.asPlatform((sql) => findObject(sql, place))
    : await context.database.asCaller(claims, (sql) => findObject(sql, place));
  if (!object) throw notFound();
  return serveObject(context.files, object, request, query.get('download'));
}

/**
 * Decoding comes before any look at the parts: `a%2F..%2Fb` reaches `placeOf` as `a/../b` and is
 * refused there. Paths outside `/object/` give an empty string, which every branch of `answer`
 * passes over.
 */
const objectOf = (path: string) =>
  path.startsWith('/object/') ? decode(path).slice('/object/'.length) : '';

/**
 * First segments of a POST that name another operation rather than a bucket. The whole segment
 * must match: `list/papers` is no upload, `listing/a.txt` is one.
 */
const otherPosts = /^(sign|list|list-v2|move|copy|upload|info)(\/|$)/;

const isUpload = ({ method }: Request, object: string) =>
  object && (method === 'PUT' || (method === 'POST' && !otherPosts.test(object)));

/**
 * Not async, so a path that cannot be decoded throws right here, before there is a promise.
 * `service` calls it inside its `try` and catches both kinds of failure.
 */
function answer(context: StorageContext, call: Call): Promise<unknown> {
  const { method } = call.request;
  const object = objectOf(call.path);
  if (object && (method === 'GET' || method === 'HEAD')) return download(context, call, object);
  if (object && method === 'DELETE') return remove(context, call, object);
  if (method === 'POST' && object.startsWith('sign/')) return sign(context, call, object.slice(5));
  if (isUpload(call.request, object)) return upload(context, call, object);
  throw new Refusal(404, 'not_found', `${method} ${call.path} is not available`);
}

async function checkRight(context: StorageContext, { request, claims, path }: Call) {
  const object = objectOf(path);
  if (!isUpload(request, object)) return;
  // Uses the same `replacesObject` as `readUpload`, so the trial and the real write run the same
  // statement.
  await needUploadRight(context, claims, placeOf(object), replacesObject(request));
}

/** The platform says 400 over HTTP and the exact status in the body. */
function refuse(error: unknown): Response {
  if (isBadValue(error)) return refuse(new Refusal(400, 'invalid_request', 'Invalid value'));
  // Errors that are no refusal go on to whoever called `service` or `admit`.
  if (!(error instanceof Refusal)) throw error;
  const status = error.status === 413 ? 413 : 400;
  return Response.json(errorForms.storage(error), { status });
}

export interface Storage {
  service: Service;
  /** Refuses an upload that the caller has no right to, before its body is read. */
  admit: (call: Call) => Promise<Response | undefined>;
  close: () => void;
}

export async function createStorage(place: {
  database: Database;
  key: Buffer;
  dataDir: string | undefined;
}): Promise<Storage> {
  const { database, key, dataDir } = place;
  const files = dataDir ? await createDiskStore(join(dataDir, 'files')) : createMemoryStore();
  const context: StorageContext = { database, key, files };

  // The `catch` keeps a failed sweep from becoming an unhandled rejection; the next one tries
  // again.
  const sweep = () => sweepFiles(context).catch(console.error);
  const timer = setInterval(sweep, 15 * 60_000);
  // Leftovers of an earlier run can only be on the disk. Nothing waits for this sweep, so it does
  // not delay the start.
  if (dataDir) sweep();

  return {
    async service(call) {
      try {
        const result = await answer(context, call);
        // `download` gives a finished response, the other handlers plain values.
        return result instanceof Response ? result : Response.json(result);
      } catch (error) {
        return refuse(error);
      }
    },
    admit: (call) => checkRight(context, call).then(() => undefined, refuse),
    close: () => clearInterval(timer),
  };
}
