import { allRows, isMissingRow, must, queryClient, refresh } from '@/core/data';
import { db } from '@/core/data/database';
import type { Update } from '@/core/data/database.types';
import type { Announcement } from '@/core/system/announcements';
import { type AnnouncementColumns, isWorthAPush } from '../rules/announcements';
import { adminPost, consoleQuery, logAudit, useConsoleQuery } from './requests';
import { machineTranslateBounded } from './translation';
import { refuseUnseen } from './unseen';

export interface ListedAnnouncement extends Announcement {
  users: { full_name: string | null; email: string | null } | null;
}

const rows = () => db.from('app_announcements');

const announcementsQuery = consoleQuery<ListedAnnouncement[]>('announcements', () =>
  allRows(
    rows().select('*, users:app_users(full_name, email)').order('created_at', { ascending: false }),
  ),
);

export const useAnnouncements = () => useConsoleQuery(announcementsQuery);

export interface AnnouncementPushRequest {
  title: string;
  body: string;
  link: string;
  buttonText: string;
}

export const broadcast = (request: AnnouncementPushRequest) =>
  adminPost('/api/admin/notifications/announcements', request);

type Pushed = Pick<Announcement, 'title' | 'message' | 'target_url' | 'target_button_text'>;

/** Says whether it went out. It never throws, because the announcement itself is saved. */
async function push({ title, message, target_url, target_button_text }: Pushed) {
  try {
    const link = target_url ?? '';
    const answer = await broadcast({
      title,
      body: message,
      link,
      buttonText: target_button_text ?? '',
    });
    if (!answer.ok) console.error('Push error:', answer.data?.error ?? answer.status);
    return answer.ok;
  } catch (error) {
    console.error('Push error:', error);
    return false;
  }
}

type Words = Pick<Announcement, 'title' | 'message'>;

async function translateTexts(texts: Words) {
  const [title, message] = await Promise.all([
    machineTranslateBounded(texts.title, 'en'),
    machineTranslateBounded(texts.message, 'en'),
  ]);
  return {
    en: { title: title.text, message: message.text },
    isTranslated: title.isTranslated && message.isTranslated,
  };
}

/** A colleague may have deleted it: the list then goes without it too. */
const dropMissing = (error: unknown) => {
  if (isMissingRow(error)) refresh([announcementsQuery]);
  throw error;
};

/** Throws when the row is gone or out of reach, which the server alone answers without an error. */
async function update(id: string, changes: Update<'app_announcements'>) {
  const request = rows().update(changes).eq('id', id).select().single();
  const changed = await must(request).catch(dropMissing);
  queryClient.setQueryData(announcementsQuery.queryKey, (list) =>
    list?.map((row) => (row.id === id ? { ...row, ...changed } : row)),
  );
  return changed;
}

/** What was left undone around a write that succeeded. */
export interface Shortfalls {
  untranslated?: boolean;
  noPush?: boolean;
}

/** The `id` is the same for every attempt, so that one whose answer was lost is not stored twice. */
export async function createAnnouncement(id: string, columns: AnnouncementColumns) {
  const { en, isTranslated } = await translateTexts(columns);
  await must(rows().upsert({ id, ...columns, translations: { en } }));
  refresh([announcementsQuery]);
  await logAudit('create_announcement');
  const noPush = isWorthAPush(columns, Date.now()) && !(await push({ ...columns, ...en }));
  return { untranslated: !isTranslated, noPush } satisfies Shortfalls;
}

const readAnnouncement = (id: string) =>
  must(rows().select().eq('id', id).single()).catch(dropMissing);

const isSameWords = (one: Words, other: Words | undefined) =>
  one.title === other?.title && one.message === other.message;

/** `seen` is the row that the form showed; the list that it came from may be hours old. */
export async function editAnnouncement(
  seen: Announcement,
  changes: Partial<AnnouncementColumns>,
): Promise<Shortfalls> {
  const stored = await readAnnouncement(seen.id);
  refuseUnseen<Announcement>(changes, seen, stored);
  const words = { ...stored, ...changes };
  const { en: known } = (stored.translations ?? {}) as { en?: Words };
  // After a failed translation the English words are the original ones.
  if (isSameWords(words, stored) && known && !isSameWords(stored, known)) {
    if (Object.keys(changes).length > 0) await update(seen.id, changes);
    return { untranslated: false };
  }
  const { en, isTranslated } = await translateTexts(words);
  // A colleague may have stored other words meanwhile.
  if (!isSameWords(await readAnnouncement(seen.id), stored)) return editAnnouncement(seen, changes);
  await update(seen.id, { ...changes, translations: { en } });
  return { untranslated: !isTranslated };
}

export const setAnnouncementActive = (id: string, is_active: boolean) => update(id, { is_active });

export async function resendAnnouncement(id: string) {
  const row = await update(id, { last_sent_at: new Date().toISOString(), is_active: true });
  await logAudit('resend_announcement', { target: id });
  return { noPush: !(await push(row)) } satisfies Shortfalls;
}

export async function deleteAnnouncement(id: string) {
  try {
    await must(rows().delete().eq('id', id).select('id').single());
    await logAudit('delete_announcement', { target: id });
  } finally {
    refresh([announcementsQuery]);
  }
}
