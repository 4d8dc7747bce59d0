import { databaseUrl, db } from '@/core/data/database';
import { drainQueue } from '@/core/offline/drainQueue';
import { extensionOf } from '@/core/platform/files';
import { compressImage } from '@/core/platform/images';

const BOOK = 'recipe-images';
const COMMUNITY = 'public-recipe-images';

const LINK_SECONDS = 3600;
/** Until then a link is handed out again: with a new one the browser downloads the photo again. */
const LINK_REUSE_MS = 20 * 60_000;
/** Soon enough to replace even a reused link before it expires. */
export const LINK_RENEWAL_MS = 30 * 60_000;

const links = new Map<string, { url: string; signedAt: number }>();

/** Adds `imageUrl` to the records that have a photo, with one request for all. Never throws. */
export async function signRecipeImages<Item extends { image_path: string | null }>(items: Item[]) {
  const signedAt = Date.now();
  const unsigned = items.flatMap(({ image_path: path }) =>
    path && signedAt - (links.get(path)?.signedAt ?? 0) > LINK_REUSE_MS ? [path] : [],
  );
  try {
    if (unsigned.length > 0) {
      const { data, error } = await db.storage.from(BOOK).createSignedUrls(unsigned, LINK_SECONDS);
      if (error) throw error;
      for (const { path, signedUrl } of data) {
        if (path && signedUrl) links.set(path, { url: signedUrl, signedAt });
      }
    }
  } catch (error) {
    console.warn('Error resolving recipe image:', error);
  }
  return items.map((item) =>
    item.image_path ? { ...item, imageUrl: links.get(item.image_path)?.url ?? null } : item,
  );
}

export function publicRecipeImageUrl(path: string | null | undefined) {
  if (!path) return null;
  const encoded = path.split('/').map(encodeURIComponent).join('/');
  return `${databaseUrl}/storage/v1/object/public/${COMMUNITY}/${encoded}`;
}

const extension = (name: string, { type }: Blob) => extensionOf({ name, type }, 'jpg');

async function addToBook(userId: string, photo: Blob, name: string) {
  const random = Math.random().toString(36).slice(2, 9);
  const path = `${userId}/${Date.now()}_${random}.${extension(name, photo)}`;
  const options = { contentType: photo.type, upsert: false };
  const { error } = await db.storage.from(BOOK).upload(path, photo, options);
  if (error) throw error;
  return path;
}

/** Returns the path of the stored photo. */
export async function uploadRecipePhoto(userId: string, chosen: File) {
  const photo = await compressImage(chosen);
  return addToBook(userId, photo, photo.name);
}

async function downloadOwn(path: string) {
  const { data, error } = await db.storage.from(BOOK).download(path);
  if (error) throw error;
  return data;
}

async function fetchBlob(address: string) {
  const response = await fetch(address);
  if (!response.ok) throw new Error('Failed to fetch image');
  return response.blob();
}

/** A recipe is worth copying without its photo, so a failure gives null. */
async function tryCopy(path: string | null, copy: (path: string) => Promise<string>) {
  try {
    return path ? await copy(path) : null;
  } catch (error) {
    console.warn('Error copying recipe image:', error);
    return null;
  }
}

export const copyImageInBook = (userId: string, source: string | null) =>
  tryCopy(source, async (path) => addToBook(userId, await downloadOwn(path), path));

export const copyPublicImageToBook = (userId: string, source: string | null) =>
  tryCopy(source, async (path) =>
    addToBook(userId, await fetchBlob(publicRecipeImageUrl(path) ?? ''), path),
  );

export const copyImageToPublicBucket = (
  authorId: string,
  publicationId: string,
  source: string | null,
) =>
  tryCopy(source, async (path) => {
    const photo = await downloadOwn(path);
    const target = `${authorId}/${publicationId}.${extension(path, photo)}`;
    const options = { contentType: photo.type, upsert: true };
    const { error } = await db.storage.from(COMMUNITY).upload(target, photo, options);
    if (error) throw error;
    return target;
  });

/** Never throws: a leftover file is invisible without its row. */
export async function removeRecipePhotos(photos: (string | null | undefined)[]) {
  const paths = photos.flatMap((path) => path || []);
  if (paths.length === 0) return;
  try {
    // While the write that lets go of a photo is only queued, the stored row still needs it.
    await drainQueue('', { isAutomatic: true });
    const { error } = await db.storage.from(BOOK).remove(paths);
    if (error) throw error;
  } catch (error) {
    console.warn('Error removing recipe images from storage:', error);
  }
}
