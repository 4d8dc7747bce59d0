import { db } from '@/core/data/database';
import { extractStoragePath, resourceTypeOf, sanitizeFileName } from '../rules/resources';
import { isOnline, needConnection, resourceRows } from './tables';

const LINK_SECONDS = 3600;
/** The bucket's own limit. */
const MAX_BYTES = 10 * 1024 * 1024;

const bucket = () => db.storage.from('academic_resources');

export class FileTooLargeError extends Error {}

interface Placement {
  subject_id?: string | null;
  project_id?: string | null;
}

function objectName(file: File, { project_id }: Placement) {
  if (!project_id) return sanitizeFileName(file.name);
  const extension = sanitizeFileName(file.name.split('.').at(-1) ?? '');
  return `${Math.random().toString(36).slice(7)}.${extension}`;
}

/** Returns the columns that describe the stored file. */
export async function uploadFile(userId: string, file: File, place: Placement) {
  if (file.size > MAX_BYTES) throw new FileTooLargeError();
  needConnection();
  const path = `${userId}/${place.subject_id ?? null}/${Date.now()}_${objectName(file, place)}`;
  const { error } = await bucket().upload(path, file);
  if (error) throw error;
  return { url: path, type: resourceTypeOf(file.type), size: file.size };
}

export async function signedDownloadLink(url: string, name: string) {
  const { data, error } = await bucket().createSignedUrl(extractStoragePath(url), LINK_SECONDS);
  if (error) throw error;
  // The client's own `download` option encodes accents twice.
  return `${data.signedUrl}&download=${encodeURIComponent(name)}`;
}

type Stored = { type: string; url: string | null };

/** Never throws: a file that stays behind must not keep its row from being deleted. */
export async function removeFiles(resources: readonly Stored[] | Promise<Stored[]>) {
  try {
    const paths = (await resources).flatMap(({ type, url }) =>
      type !== 'link' && url ? [extractStoragePath(url)] : [],
    );
    if (paths.length === 0 || !isOnline()) return;
    const { error } = await bucket().remove(paths);
    if (error) throw error;
  } catch (error) {
    console.error('Error removing resource file:', error);
  }
}

/** The database deletes a subject's resources with it, but knows nothing of their files. */
export async function listFilesOfSubjects(userId: string, subjectIds: readonly string[]) {
  if (subjectIds.length === 0 || !isOnline()) return [];
  return resourceRows.list(userId, (query) => query.in('subject_id', subjectIds));
}

export const removeFilesOfSubjects = (userId: string, subjectIds: readonly string[]) =>
  removeFiles(listFilesOfSubjects(userId, subjectIds));
