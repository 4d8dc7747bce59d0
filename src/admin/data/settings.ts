import { allRows, isDuplicateRow, must, queryClient, refresh } from '@/core/data';
import { db } from '@/core/data/database';
import type { Json } from '@/core/data/database.types';
import { readSetting, type SystemSettings } from '@/core/system/settingRules';
import {
  type DynamicLinks,
  LEGAL_TYPES,
  type LegalDocs,
  type LegalType,
  readLegalDocs,
  readLinks,
  readMinVersion,
  spanishContent,
} from '../rules/settings';
import { consoleQuery, logAudit, useConsoleQuery } from './requests';
import { machineTranslate } from './translation';
import { refuseUnseen } from './unseen';

async function readSettings(): Promise<SystemSettings> {
  const rows = await must(db.from('app_system_settings').select('key, value'));
  return Object.fromEntries(rows.map(({ key, value }) => [key, value]));
}

const settingsQuery = consoleQuery('settings', async () => {
  const [modules, settings] = await Promise.all([
    must(db.from('app_modules').select('*').order('name')),
    readSettings(),
  ]);
  return { modules, settings };
});

export const useSettings = () => useConsoleQuery(settingsQuery);

async function storeSetting(key: string, value: Json) {
  const row = { key, value, updated_at: new Date().toISOString() };
  await must(db.from('app_system_settings').upsert(row, { onConflict: 'key' }));
  queryClient.setQueryData(
    settingsQuery.queryKey,
    (data) => data && { ...data, settings: { ...data.settings, [key]: value } },
  );
  refresh(['system_settings']);
}

export async function setMaintenance(isOn: boolean) {
  await storeSetting('maintenance_mode', isOn);
  await logAudit('toggle_maintenance', { details: { new_status: isOn } });
}

export async function setModuleActive(id: string, is_active: boolean) {
  const changed = await must(
    db.from('app_modules').update({ is_active }).eq('id', id).select().single(),
  );
  queryClient.setQueryData(
    settingsQuery.queryKey,
    (data) =>
      data && { ...data, modules: data.modules.map((row) => (row.id === id ? changed : row)) },
  );
  refresh(['modules']);
  await logAudit('toggle_module', { details: { module_id: id, new_status: is_active } });
}

/** The settings as they are now. The forms show them from here on, as far as nobody has typed. */
async function readSettingsAgain() {
  const settings = await readSettings();
  queryClient.setQueryData(settingsQuery.queryKey, (data) => data && { ...data, settings });
  return settings;
}

/** The other links are read again, so that a colleague's change since this tab opened stays. */
export async function saveDynamicLinks(changes: Partial<DynamicLinks>, shown: DynamicLinks) {
  const stored = readLinks(await readSettingsAgain()) ?? shown;
  refuseUnseen(changes, shown, stored);
  const links = { ...stored, ...changes, pc: changes.windows ?? stored.windows };
  await storeSetting('dynamic_links', JSON.stringify(links));
  await logAudit('update_dynamic_links', { details: links });
}

export async function saveMinVersion(min_version: string, shown: string) {
  const stored = readMinVersion(await readSettingsAgain()) ?? shown;
  refuseUnseen({ min_version }, { min_version: shown }, { min_version: stored });
  await storeSetting('app_versions', { min_version });
  await logAudit('update_min_version', { details: { min_version } });
}

interface LegalOutcome {
  /** False when the version that the texts were read from is no longer the latest. */
  isPublished: boolean;
  /** The latest version now. */
  version: number;
  untranslated: LegalType[];
}

/** Both languages of each document, under the names that the setting gives them. */
async function translateLegalDocs(docs: LegalDocs) {
  const before = readSetting(await readSettings(), 'legal_docs') ?? {};
  const texts: Record<string, unknown> = {};
  const untranslated: LegalType[] = [];
  for (const type of LEGAL_TYPES) {
    const [es, en] = [`${type}_es`, `${type}_en`];
    const { text, isTranslated } = await machineTranslate(docs[type], 'en');
    // A failed translation of the same words must not replace a good one.
    const kept =
      !isTranslated && before[es] === docs[type] && before[en] !== docs[type] && before[en];
    texts[es] = docs[type];
    texts[en] = kept || text;
    if (!isTranslated && !kept) untranslated.push(type);
  }
  return { texts, untranslated };
}

export async function publishLegalDocs(docs: LegalDocs): Promise<LegalOutcome> {
  const version = docs.version + 1;
  const { texts, untranslated } = await translateLegalDocs(docs);
  const p_value = JSON.stringify({ version, ...texts, updated_at: new Date().toISOString() });
  try {
    await must(db.rpc('publish_legal_documents', { p_value }));
  } catch (error) {
    const hasMoved = isDuplicateRow(error);
    const latest = hasMoved && readLegalDocs(await readSettings());
    if (!latest) throw error;
    // An attempt whose answer was lost has stored them: nobody should have to accept them twice.
    const isOurs =
      latest.version === version && LEGAL_TYPES.every((type) => latest[type] === docs[type]);
    if (!isOurs) return { isPublished: false, version: latest.version, untranslated };
  }
  refresh(['system_settings']);
  return { isPublished: true, version, untranslated };
}

/** The latest publication as the history has it, for when the setting itself can't be read. */
export async function readLastLegalDocs(): Promise<LegalDocs> {
  const rows = await must(
    db.from('app_legal_documents').select('type, version, content').eq('is_active', true),
  );
  const docs = { version: rows[0]?.version ?? 1, terms: '', privacy: '', cookies: '' };
  for (const { type, content } of rows) docs[type as LegalType] = spanishContent(content);
  return docs;
}

const historyQuery = consoleQuery('legal_history', () =>
  allRows(
    db
      .from('app_legal_documents')
      .select(
        'id, version, type, is_active, created_at, content, users:app_users(full_name, email)',
      )
      .order('version', { ascending: false })
      .order('type', { ascending: false }),
  ),
);

export const useLegalHistory = () => useConsoleQuery(historyQuery);
