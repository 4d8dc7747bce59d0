/*
 * Keeps the rows of stored objects and their contents in step. A row's `version` is the name of
 * its content in the `FileStore`, and each upload gets a new one. Contents are written before
 * their row and removed after it, so an interruption leaves a content without a row, which
 * `sweepFiles` later removes. Writes and removals of rows run with the caller's rights, while
 * lookups of buckets and the sweep run with the platform's.
 */
import { createHash, randomUUID } from 'node:crypto';
import { megabyte } from '../http/bodies.ts';
import { Refusal } from '../http/refusal.ts';
import type { Claims, Database, Sql } from '../types.ts';
import type { FileStore } from './files.ts';
import type { Upload } from './upload.ts';

export interface StorageContext {
  database: Database;
  /** Signs links. */
  key: Buffer;
  files: FileStore;
}

export interface ObjectPlace {
  bucket: string;
  name: string;
}

export interface StoredObject {
  /**
   * Also the name of the content in the file store.
   */
  version: string;
  metadata: { mimetype: string; size: number; eTag: string; cacheControl: string };
  updatedAt: string;
}

interface Bucket {
  public: boolean;
  /**
   * Null falls back to `largestFile`.
   */
  sizeLimit: number | null;
  /**
   * Null or an empty list lets every type in.
   */
  types: string[] | null;
}

/** As much as the most generous bucket takes. */
export const largestFile = 20 * megabyte;

export const notFound = () => new Refusal(404, 'not_found', 'Object not found');

/**
 * Throws for an unknown id, so callers may use the result unchecked or call it just for that
 * check.
 */
export async function needBucket(database: Database, id: string): Promise<Bucket> {
  const [bucket] = await database.asPlatform((sql) =>
    sql<Bucket>(
      `select public, file_size_limit::float8 as "sizeLimit", allowed_mime_types as types
       from storage.buckets where id = $1`,
      [id],
    ),
  );
  if (bucket) return bucket;
  throw new Refusal(404, 'Bucket not found', 'Bucket not found');
}

const matchesType = (type: string, pattern: string) =>
  pattern.endsWith('/*') ? type.startsWith(pattern.slice(0, -1)) : type === pattern;

function checkUpload({ sizeLimit, types }: Bucket, { content, type }: Upload): void {
  // The limit itself still fits: with 100, a content of 100 bytes passes and one of 101 is
  // refused.
  if (content.length > (sizeLimit ?? largestFile)) {
    throw new Refusal(413, 'Payload too large', 'The object exceeded the maximum allowed size');
  }
  // Patterns know no character set, so `text/plain;charset=utf-8` is compared as `text/plain`.
  const kind = type.split(';')[0]?.trim().toLowerCase() ?? '';
  if (types?.length && !types.some((pattern) => matchesType(kind, pattern))) {
    throw new Refusal(415, 'invalid_mime_type', `mime type ${kind} is not supported`);
  }
}

/**
 * Gives the error back for the caller to throw. Codes other than these two stay as they are, so
 * that `refuse` can still tell bad values from real failures.
 */
function refusalOfDatabase(error: unknown): unknown {
  const { code } = error as { code?: unknown };
  if (code === '42501') {
    return new Refusal(403, 'Unauthorized', 'new row violates row-level security policy');
  }
  if (code === '23505') return new Refusal(409, 'Duplicate', 'The resource already exists');
  return error;
}

/**
 * The given `sql` decides whose rights apply: under the caller's, a hidden row looks the same as a
 * missing one.
 */
export async function findObject(
  sql: Sql,
  { bucket, name }: ObjectPlace,
): Promise<StoredObject | undefined> {
  const [object] = await sql<StoredObject>(
    `select version, metadata, updated_at::text as "updatedAt"
     from storage.objects where bucket_id = $1 and name = $2`,
    [bucket, name],
  );
  return object;
}

/**
 * `excluded` is the row that the insert proposed. The time is set by hand because a column's
 * default does not apply to an update, and `serveObject` sends it as `last-modified`.
 */
const onConflict = `on conflict (bucket_id, name) do update set
  version = excluded.version, metadata = excluded.metadata, user_metadata = excluded.user_metadata,
  owner = excluded.owner, owner_id = excluded.owner_id, updated_at = now()`;

interface ObjectRow {
  version: string;
  metadata: Record<string, unknown>;
  userMetadata: unknown;
}

/** Row-level security decides whether the caller may. Gives the row's id. */
async function writeRow(
  sql: Sql,
  claims: Claims,
  { bucket, name }: ObjectPlace,
  { version, metadata, userMetadata }: ObjectRow,
  replaces: boolean,
): Promise<string> {
  const id = randomUUID();
  await sql(
    `insert into storage.objects
       (id, bucket_id, name, owner, owner_id, version, metadata, user_metadata)
     values ($1, $2, $3, $4, $5, $6, $7, $8) ${replaces ? onConflict : ''}`,
    [
      id,
      bucket,
      name,
      claims.sub ?? null,
      claims.sub ?? null,
      version,
      JSON.stringify(metadata),
      userMetadata && JSON.stringify(userMetadata),
    ],
  );
  return id;
}

/** Throws what the upload would end with, before its content is there: writes the row and undoes it. */
export async function needUploadRight(
  { database }: StorageContext,
  claims: Claims,
  place: ObjectPlace,
  replaces: boolean,
): Promise<void> {
  // Comes first so that an unknown bucket gives its own 404 and not a refusal by policy.
  await needBucket(database, place.bucket);
  // One object per call, recognised below by identity, so no real error can pass for it.
  const undone = new Error('Undone');
  const row = { version: '', metadata: {}, userMetadata: null };
  await database
    .asCaller(claims, async (sql) => {
      // Without `replaces`, a name already taken fails here too, and the sender hears of the
      // duplicate before the body is read.
      await writeRow(sql, claims, place, row, replaces);
      throw undone;
    })
    .catch((error: unknown) => {
      if (error !== undone) throw refusalOfDatabase(error);
    });
}

/** The content is on the disk before its row exists, and the replaced one goes after the row changed. */
export async function storeObject(
  { database, files }: StorageContext,
  claims: Claims,
  place: ObjectPlace,
  upload: Upload,
): Promise<{ id: string }> {
  // Size and type are settled before anything is written, so a refusal here leaves nothing to
  // clean up.
  checkUpload(await needBucket(database, place.bucket), upload);
  const { content, type, cacheControl, replaces, userMetadata } = upload;
  // A replacement gets a name of its own, so the old content stays whole while its row still
  // points to it.
  const version = randomUUID();
  const metadata = {
    eTag: `"${createHash('md5').update(content).digest('hex')}"`,
    size: content.length,
    contentLength: content.length,
    mimetype: type,
    cacheControl,
    lastModified: new Date().toISOString(),
    httpStatusCode: 200,
  };
  // Read with the platform's rights, because a caller may be allowed to replace a row without
  // being able to see it.
  const before = await database.asPlatform((sql) => findObject(sql, place));
  await files.write(version, content);
  const row = { version, metadata, userMetadata };
  const id = await database
    .asCaller(claims, (sql) => writeRow(sql, claims, place, row, replaces))
    .catch(async (error: unknown) => {
      // No row points to the new content now, so it goes at once instead of waiting for the sweep.
      await files.remove([version]);
      throw refusalOfDatabase(error);
    });
  // Reached only after the row was written. If the name was taken and `replaces` is false, the
  // insert has thrown above and the old content stays.
  if (before) await files.remove([before.version]);
  return { id };
}

export async function removeObjects(
  { database, files }: StorageContext,
  claims: Claims,
  bucket: string,
  names: string[],
): Promise<unknown[]> {
  // Policies filter the delete: names that the caller may not remove are simply absent from the
  // result, without an error.
  const removed = await database.asCaller(claims, (sql) =>
    sql<{ version: string }>(
      `delete from storage.objects where bucket_id = $1 and name = any($2::text[]) returning *`,
      [bucket, names],
    ),
  );
  await files.remove(removed.map(({ version }) => version));
  return removed;
}

/**
 * An upload has its content on the disk before its row is there; this span keeps the sweep from
 * taking it in between.
 */
const graceMinutes = 10;

/** Contents whose rows are gone: after a crash, or when the database itself deleted an account. */
export async function sweepFiles({ database, files }: StorageContext): Promise<void> {
  const names = await files.olderThan(graceMinutes * 60_000);
  if (!names.length) return;
  // Read after the listing, so a row added meanwhile still protects its content. The other way
  // round, that content could be listed but not known.
  const known = await database.asPlatform((sql) =>
    sql<{ version: string }>('select version from storage.objects'),
  );
  const kept = new Set(known.map(({ version }) => version));
  await files.remove(names.filter((name) => !kept.has(name)));
}
