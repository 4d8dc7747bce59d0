import { getTargetId, namedRowIds, type Row, type WriteRecord } from './operation';

/** A row's `updated_at`: null if it was never updated, undefined if that isn't known. */
type Version = WriteRecord['seenAt'];

/** By row id. */
export type Versions = Map<unknown, Version>;

const timeOf = (version: unknown) => (typeof version === 'string' && Date.parse(version)) || 0;

/** Both come from the server's clock; the device's may be minutes off. */
export const isNewer = (version: unknown, than: Version) => timeOf(version) > timeOf(than);

/** The versions that a stored write has given its rows, as far as its answer tells them. */
export function versionsAfter(write: WriteRecord, answer: unknown): Versions {
  const versions: Versions = new Map(namedRowIds(write).map((id) => [id, undefined]));
  for (const row of [answer].flat() as (Row | null)[]) {
    if (row?.id) versions.set(row.id, row.updated_at as Version);
  }
  return versions;
}

/** The user's later edits build on a stored write: the versions that it made are no conflict. */
export const withVersions = <Write extends WriteRecord>(queue: Write[], versions: Versions) =>
  queue.map((write) => {
    const id = getTargetId(write);
    return write.method === 'update' && write.seenAt !== undefined && versions.has(id)
      ? { ...write, seenAt: versions.get(id) }
      : write;
  });
