import { getCurrentUserId } from '@/core/auth/session';
import { must } from '@/core/data';
import { db } from '@/core/data/database';
import { logAudit } from './requests';
import { machineTranslate } from './translation';

/** The service keeps one notice of a release: the newest is rewritten, older ones go. */
async function announceRelease(version: string) {
  const now = new Date();
  const tomorrow = new Date(now);
  tomorrow.setDate(now.getDate() + 1);
  const notice = {
    // Stored texts: they don't follow the language of whoever publishes.
    title: 'Novedades de la App',
    message: `¡Hemos lanzado la versión ${version}!`,
    translations: { en: { title: 'App Updates', message: `We have released version ${version}!` } },
    type: 'changelog',
    display_type: 'persistent',
    link: '/settings/info',
    starts_at: now.toISOString(),
    ends_at: tomorrow.toISOString(),
    is_active: true,
    created_by: getCurrentUserId(),
  };
  const notices = () => db.from('app_announcements');
  const [newest, ...older] = await must(
    notices().select('id').eq('type', 'changelog').order('created_at', { ascending: false }),
  );
  if (!newest) return void (await must(notices().insert(notice)));
  // A new `last_sent_at` makes it unread for those who saw the last release's.
  const again = { ...notice, last_sent_at: now.toISOString() };
  await must(notices().update(again).eq('id', newest.id));
  const ids = older.map(({ id }) => id);
  if (ids.length > 0) await must(notices().delete().in('id', ids));
}

interface Release {
  /** The same for every attempt, so that one whose answer was lost is not published twice. */
  id: string;
  version: string;
  markdown: string;
}

export async function publishChangelog({ id, version, markdown }: Release) {
  const english = await machineTranslate(markdown, 'en');
  try {
    await must(db.from('app_changelogs').upsert({ id, version }));
    await must(
      db.from('app_changelog_translations').upsert([
        { changelog_id: id, language: 'es', content: markdown },
        { changelog_id: id, language: 'en', content: english.text },
      ]),
    );
  } catch (error) {
    // Users would see a release without a text.
    await db.from('app_changelogs').delete().eq('id', id);
    throw error;
  }
  await logAudit('publish_changelog', { details: { version } });
  const isAnnounced = await announceRelease(version).then(
    () => true,
    (error) => {
      console.error('Error announcing the release:', error);
      return false;
    },
  );
  return { isTranslated: english.isTranslated, isAnnounced };
}
