import { allRows, must, type TableName } from '@/core/data';
import { db } from '@/core/data/database';
import { drainQueue } from '@/core/offline/drainQueue';
import { readQueue } from '@/core/offline/queue';
import { downloadJson } from '@/core/platform/files';

/** The file's groups and lists, in its order. */
const GROUPS = {
  finance: { accounts: 'finance_accounts', transactions: 'finance_transactions' },
  projects: { projects: 'dev_projects', tasks: 'dev_project_tasks' },
  calendar: { events: 'calendar_events' },
  academic: {
    semesters: 'academic_semesters',
    subjects: 'academic_subjects',
    projects: 'academic_projects',
    grades: 'academic_grades',
  },
  recipes: { recipes: 'recipes' },
  fitness: { routines: 'fitness_routines', weightLogs: 'fitness_weight_logs' },
  selfcare: { habits: 'selfcare_habits', journal: 'selfcare_journal_entries' },
} satisfies Record<string, Record<string, TableName | 'fitness_routines'>>;

export type BackupGroup = keyof typeof GROUPS | 'profile';

async function mapValues<Key extends string, Value, Result>(
  values: Record<Key, Value>,
  read: (value: Value, key: Key) => Promise<Result>,
) {
  const entries = Object.entries(values) as [Key, Value][];
  const results = await Promise.all(entries.map(async ([key, one]) => [key, await read(one, key)]));
  return Object.fromEntries(results) as Record<Key, Result>;
}

/**
 * Downloads the file. What could not be read is empty in it, and its group is named in `missing`. `unsent` are the
 * writes that still wait on this device, so the file lacks them.
 */
export async function exportFullBackup() {
  const { user } = (await db.auth.getUser()).data;
  if (!user) throw new Error('No authenticated user');
  const unsent = await drainQueue('', { isAutomatic: true }).then(
    () => [],
    () => readQueue(),
  );

  const missing = new Set<BackupGroup>();
  const orElse = <Data>(read: Promise<Data>, fallback: NoInfer<Data>, group: BackupGroup) =>
    read.catch((error) => {
      console.warn('Backup export query failed:', error);
      missing.add(group);
      return fallback;
    });
  // The client can't type a table that varies; each of these has `id` and `user_id`.
  const readList = (table: string): Promise<object[]> =>
    allRows(
      db
        .from(table as 'recipes')
        .select()
        .eq('user_id', user.id),
    );

  const [profile, preferences, data] = await Promise.all([
    orElse(must(db.from('app_users').select().eq('id', user.id).maybeSingle()), null, 'profile'),
    orElse(
      must(db.from('app_user_preferences').select().eq('user_id', user.id).maybeSingle()),
      null,
      'profile',
    ),
    mapValues(GROUPS, (lists: Record<string, string>, group) =>
      mapValues(lists, (table) => orElse(readList(table), [], group)),
    ),
  ]);
  const exportedAt = new Date().toISOString();
  const envelope = {
    appName: 'Corvelle',
    version: '2.0',
    exportedAt,
    user: { id: user.id, email: user.email, profile, preferences },
    data,
  };
  downloadJson(`Corvelle_Backup_${exportedAt.slice(0, 10)}.json`, envelope);
  return { envelope, missing: [...missing], unsent };
}
