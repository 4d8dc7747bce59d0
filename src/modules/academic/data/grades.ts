import {
  defineQuery,
  must,
  queryClient,
  refresh,
  useUserMutation,
  useUserQuery,
} from '@/core/data';
import { removeCachedRow, updateCachedRow } from '@/core/data/cachedRows';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { type NewRow, ownRows } from '@/core/data/ownRows';
import { randomUuid } from '@/core/ids';
import { oldestFirst } from '@/core/lists';
import { drainQueue } from '@/core/offline/drainQueue';
import { settlePreferences, usePreferencesStore } from '@/core/preferences';
import { translate } from '@/core/texts';
import { gradeRows, needConnection } from './tables';

type GradeItem = Row<'academic_grade_items'>;
/** A row that was just added has no `items` yet. */
type CachedGrade = Row<'academic_grades'> & { items?: GradeItem[] };
export type Grade = CachedGrade & {
  title: string;
  items: GradeItem[];
};

const itemRows = ownRows('academic_grade_items', { owner: null });
const withItems = ownRows<'academic_grades', CachedGrade>('academic_grades', {
  columns: '*, items:academic_grade_items(*)',
});

const gradesQuery = defineQuery('academic_grades', (userId) => withItems.list(userId), {
  dependsOn: ['academic_grade_items'],
});

const untitled = () => translate('academicPage.grades.untitled');

const shown = (rows: CachedGrade[]): Grade[] =>
  oldestFirst(rows).map((row) => ({
    ...row,
    title: row.title || untitled(),
    items: row.items ?? [],
  }));

export const useGradesQuery = () => useUserQuery(gradesQuery(), { select: shown });

type NewGrade = NewRow<'academic_grades'> & {
  id: string;
  items?: Pick<GradeItem, 'name' | 'weight' | 'score' | 'entered_scale'>[];
};

/** A grade is stored with all its items or not at all. */
async function addGrade(userId: string, { items = [], ...row }: NewGrade) {
  if (items.length > 0) needConnection();
  await gradeRows.add(userId, row);
  if (items.length === 0) return;
  try {
    await drainQueue();
    const owned = items.map((item) => ({ ...item, grade_id: row.id }));
    const withStored = { id: row.id, items: await itemRows.insertMany(userId, owned) };
    updateCachedRow('academic_grades', withStored);
  } catch (error) {
    await gradeRows.remove(userId, row.id);
    throw error;
  }
}

export const useAddGrade = () => useUserMutation(addGrade);

/** Cuts that are queued together get one creation time, and then their ids decide their order. */
export const useAddGrades = () =>
  useUserMutation((userId, cuts: NewRow<'academic_grades'>[]) => {
    const ids = cuts.map(randomUuid).sort();
    return gradeRows.addMany(
      userId,
      cuts.map((cut, at) => ({ ...cut, id: ids[at] })),
    );
  });

export const useUpdateGrade = () => useUserMutation(gradeRows.update);

/**
 * Deletes a cut only while it is as its user saw it, also when the queue sends the deletion later.
 * Resolves with the cut as it is now if another device has changed it.
 */
export const useDeleteGrade = () =>
  useUserMutation(async (userId, grade: Grade): Promise<Grade | undefined> => {
    const { id, title, weight, average } = grade;
    let deletion = db.from('academic_grades').delete().eq('user_id', userId).eq('id', id);
    // Without a title it is shown as if it had this one.
    deletion =
      title === untitled()
        ? deletion.or(`title.is.null,title.in.("","${title}")`)
        : deletion.eq('title', title);
    deletion = weight === null ? deletion.is('weight', null) : deletion.eq('weight', weight);
    deletion = average === null ? deletion.is('average', null) : deletion.eq('average', average);
    // A queued deletion returns null.
    const deleted: unknown[] | null = await must(deletion.select('id'));
    if (deleted?.length === 0) {
      const grades = await queryClient.fetchQuery({ ...gradesQuery(), staleTime: 0 });
      const changed = shown(grades).find((grade) => grade.id === id);
      if (changed) return changed;
    }
    removeCachedRow('academic_grades', id);
    return undefined;
  });

export const useDeleteSubjectGrades = () =>
  useUserMutation(
    (userId, subjectId: string) => withItems.removeWhere(userId, { subject_id: subjectId }),
    { refreshes: [gradesQuery] },
  );

/** The database converts every grade and item and stores the new scale, all or nothing. */
export const useConvertGrades = () =>
  useUserMutation(async (userId, { from, to }: { from: string; to: string }) => {
    const { fetchPreferences, updatePreferences } = usePreferencesStore.getState();
    needConnection();
    await settlePreferences();
    await drainQueue();
    try {
      await must(db.rpc('convert_academic_grades', { p_from: from, p_to: to }));
      await updatePreferences({ academic_grading_scale: to });
    } catch (error) {
      // Another device may have changed the scale, or only the response was lost.
      await fetchPreferences(userId);
      if (usePreferencesStore.getState().preferences.academic_grading_scale !== to) throw error;
    } finally {
      refresh([gradesQuery]);
    }
  });
