/*
 * Lists a user's resources, newest first, and adds, links and deletes them. A resource is either a
 * link or an uploaded file, so adding and deleting deal with file storage as well as with the
 * table. The steps are ordered so that a failure between them leaves a row that can be deleted
 * again rather than a file without a row.
 */
import { defineQuery, patchQuery, useUserMutation, useUserQuery } from '@/core/data';
import type { Row } from '@/core/data/database.types';
import { ownRows } from '@/core/data/ownRows';
import { oldestFirst } from '@/core/lists';
import { removeFiles, removeFilesOfSubjects, uploadFile } from './files';
import { resourceRows } from './tables';

export type Resource = Row<'academic_resources'>;

const plainRows = ownRows('academic_resources');
const resourcesQuery = defineQuery('academic_resources', (userId) => plainRows.list(userId));

const newestFirst = (rows: Resource[]) => oldestFirst(rows).reverse();

export const useResourcesQuery = () => useUserQuery(resourcesQuery(), { select: newestFirst });

type NewResource = Pick<Resource, 'id' | 'title' | 'subject_id'> &
  Partial<Pick<Resource, 'project_id' | 'category' | 'notes'>> & {
    /** A web address, or a file to upload. */
    source: string | File;
  };

async function addResource(userId: string, { source, ...given }: NewResource) {
  // The optional fields default to null, and whatever the caller gave overrides them.
  const row = { project_id: null, category: null, notes: null, ...given };
  // A link and an upload both end up as fields of the row. A file has to be uploaded first,
  // because the row stores what the upload returns.
  const content =
    typeof source === 'string'
      ? { type: 'link', url: source.trim(), size: null }
      : await uploadFile(userId, source, row);
  try {
    await resourceRows.add(userId, { ...row, ...content });
  } catch (error) {
    // The row wasn't stored, so nothing would refer to the uploaded file any more. The original
    // error is then passed on to the caller.
    await removeFiles([content]);
    throw error;
  }
}

export const useAddResource = () => useUserMutation(addResource);

/** Attaches a resource to a project, or with null to none. */
export const useLinkResource = () =>
  useUserMutation(
    (userId, link: Pick<Resource, 'id' | 'project_id'>) => plainRows.update(userId, link),
    {
      optimistic: (link) => [
        patchQuery(resourcesQuery, (rows) =>
          rows.map((row) => (row.id === link.id ? { ...row, ...link } : row)),
        ),
      ],
    },
  );

export const useDeleteResource = () =>
  useUserMutation(async (userId, resource: Resource) => {
    // Files go first: if this fails, the row is still listed and the deletion can be repeated.
    await removeFiles([resource]);
    await resourceRows.remove(userId, resource.id);
  });

export const useDeleteSubjectResources = () =>
  useUserMutation(
    async (userId, subjectId: string) => {
      // The same order as for a single resource, here for the whole subject.
      await removeFilesOfSubjects(userId, [subjectId]);
      await plainRows.removeWhere(userId, { subject_id: subjectId });
    },
    { refreshes: [resourcesQuery] },
  );
