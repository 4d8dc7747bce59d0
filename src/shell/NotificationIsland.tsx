import { Suspense, useEffect } from 'react';
import { openFeed } from '@/core/data/feeds';
import { type InAppNotificationDetail, showInAppNotification } from '@/core/notices';
import { type Announcement, announcementTexts } from '@/core/system/announcements';
import { loadTexts, useTranslation } from '@/core/texts';
import { lazyPart } from '@/ui/lazyPart';
import { useIsland } from './island';

const IslandCard = lazyPart(() => import('./IslandCard'));

/** How far the clock of the device that writes an announcement may be ahead of the server's. */
const CLOCKS_DIFFER_MS = 10_000;

/** Shows a new announcement at once to everybody who has the application open. */
function useNewAnnouncements() {
  const { language } = useTranslation();
  useEffect(
    () =>
      openFeed('ann_island', { table: 'app_announcements', event: 'INSERT' }, (change) => {
        const announcement = change.new as unknown as Announcement;
        const { is_active, starts_at, ends_at } = announcement;
        // Release notes start the moment they are stored, and the reader's own clock may be behind that.
        const madeAt = Date.parse(change.commit_timestamp);
        if (!is_active || (starts_at && Date.parse(starts_at) > madeAt + CLOCKS_DIFFER_MS)) return;
        if (ends_at && Date.parse(ends_at) < madeAt) return;
        const { title, message } = announcementTexts(announcement, language);
        showInAppNotification({
          title,
          body: message,
          url: announcement.target_url || null,
          icon: 'campaign',
          type: 'announcement',
          category: 'announcement',
        });
      }),
    [language],
  );
}

/** Notices at the top of the screen, one at a time. */
export function NotificationIsland() {
  const { t, language } = useTranslation();
  const { shown, announce, clear } = useIsland();
  useNewAnnouncements();

  useEffect(() => {
    const listen = async (event: Event) => {
      const { detail } = event as CustomEvent<InAppNotificationDetail>;
      if (!detail.title) await loadTexts(language, 'user');
      announce(detail, t('user.push.title'));
    };
    window.addEventListener('in-app-notification', listen);
    return () => window.removeEventListener('in-app-notification', listen);
  }, [announce, t, language]);

  useEffect(() => clear, [clear]);

  return (
    <>
      <p role="status" className="sr-only">
        {shown && `${shown.title}. ${shown.body}`}
      </p>
      <Suspense>{shown && <IslandCard key={shown.id} entry={shown} />}</Suspense>
    </>
  );
}
