import { useUserMutation } from '@/core/data';
import { ownRows } from '@/core/data/ownRows';
import { randomUuid } from '@/core/ids';
import { insertTogether, type RowsOfTable } from '@/core/offline/insertTogether';
import { LISTED_TABLES } from './tables';

type Element = Record<string, unknown>;

/** Parents before their children. */
const RESTORED = [
  { list: 'semesters', table: 'academic_semesters', link: undefined },
  { list: 'subjects', table: 'academic_subjects', link: 'semester_id' },
  { list: 'projects', table: 'academic_projects', link: 'subject_id' },
] as const;

type Table = (typeof RESTORED)[number]['table'];

/** Adds copies of a backup's semesters, subjects and projects, all of them or none. */
export async function restoreAcademicBackup(userId: string, text: string) {
  const backup: Element = JSON.parse(text);
  const inserts = new Map<string, RowsOfTable>();
  const copies = new Map<unknown, string>();
  const owned = new Map<Table, Promise<{ id: string }[]>>();

  /** The copy of the row, else the row itself if it is still the user's. */
  async function resolve(table: Table, oldId: unknown) {
    if (!oldId) return null;
    if (copies.has(oldId)) return copies.get(oldId);
    if (!owned.has(table)) owned.set(table, ownRows(table).list(userId));
    return (await owned.get(table))?.some(({ id }) => id === oldId) ? oldId : null;
  }

  for (const [level, { list, table, link }] of RESTORED.entries()) {
    const elements = backup[list];
    const parent = RESTORED[level - 1];
    for (const element of Array.isArray(elements) ? (elements as Element[]) : []) {
      // With its old `updated_at`, an archived semester would be purged at the next read.
      const { id: oldId, updated_at: _changed, subtasks: _subtasks, ...row } = element;
      if (link && parent) row[link] = await resolve(parent.table, row[link]);
      const id = randomUuid();
      // A missing column would be null beside rows that have it.
      const kind = `${table} ${Object.keys(row).sort()}`;
      const insert = inserts.get(kind) ?? { table, rows: [] };
      insert.rows.push({ ...row, id });
      inserts.set(kind, insert);
      copies.set(oldId, id);
    }
  }
  await insertTogether(userId, [...inserts.values()]);
}

export const useRestoreBackup = () =>
  useUserMutation(restoreAcademicBackup, { refreshes: [...LISTED_TABLES, 'calendar_events'] });
