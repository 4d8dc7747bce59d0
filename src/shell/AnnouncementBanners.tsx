/*
 * Reads the active announcements of display type `banner`, drops those that were dismissed or have
 * ended, and renders the rest as a list, newest first. Closing a banner stores its key and starts
 * an exit animation. When that animation ends, the list reads the stored keys again and the banner
 * leaves it. What is on screen thus follows from two sources, the query's cache and the stored
 * keys.
 */
import { useQuery } from '@tanstack/react-query';
import { type CSSProperties, useState } from 'react';
import { useNavigate } from 'react-router';
import { must } from '@/core/data';
import { db } from '@/core/data/database';
import { useRealtimeInvalidation } from '@/core/data/feeds';
import { isSafeHttpUrl, openTarget } from '@/core/security';
import {
  type Announcement,
  addAnnouncementKeys,
  announcementKey,
  announcementTexts,
  readAnnouncementKeys,
} from '@/core/system/announcements';
import { useTranslation } from '@/core/texts';
import { returnsFocus } from '@/ui/focusArea';
import { Icon } from '@/ui/Icon';
import { keepPageBelow } from './keepPageBelow';

/**
 * Shared by the query and the realtime invalidation. With two different keys, a change in the
 * table would not refetch the banners.
 */
const KEY = ['announcement_banners'];

/**
 * Looked up by the `type` of an announcement. `general` also serves types that have no entry here,
 * so it has to stay.
 */
const kinds = {
  info: { icon: 'info', color: 'bg-blue-600 text-white' },
  warning: { icon: 'warning', color: 'bg-amber-600 text-white' },
  success: { icon: 'check_circle', color: 'bg-green-600 text-white' },
  error: { icon: 'error', color: 'bg-error text-on-error' },
  changelog: { icon: 'new_releases', color: 'bg-purple-600 text-white' },
  general: { icon: 'campaign', color: 'bg-primary text-on-primary' },
};

/** The button texts that the console offers. They are translated; any other text is shown as it is. */
const labels = ['ver', 'ir', 'unirse', 'comprar', 'descubrir'] as const;

async function readBanners(): Promise<Announcement[]> {
  try {
    return await must(
      db
        .from('app_announcements')
        .select('*')
        .eq('is_active', true)
        .eq('display_type', 'banner')
        .order('created_at', { ascending: false }),
    );
  } catch (error) {
    console.error('Error fetching global announcements:', error);
    // Thrown again so that the query counts as failed. Without it the function would resolve to
    // undefined, which React Query doesn't accept as data.
    throw error;
  }
}

function useDueBanners() {
  useRealtimeInvalidation('app_announcements', KEY);
  // Until the first answer arrives, the list is empty and no banner shows. A `staleTime` of 0
  // makes the data stale at once, so a new mount fetches again.
  const { data: banners = [] } = useQuery({ queryKey: KEY, queryFn: readBanners, staleTime: 0 });
  // Read from the store once, on mount; after that only `dropDismissed` brings this state up to
  // date.
  const [dismissed, setDismissed] = useState(() => readAnnouncementKeys('dismissedAnnouncements'));
  // The end is compared with the clock at each render. No `ends_at` means no end, and a date that
  // can't be parsed gives NaN, for which the comparison is false, so that banner stays.
  const due = banners.filter(
    (banner) =>
      !dismissed.includes(announcementKey(banner)) &&
      !(banner.ends_at && Date.parse(banner.ends_at) < Date.now()),
  );
  const dropDismissed = () => setDismissed(readAnnouncementKeys('dismissedAnnouncements'));
  return { due, dropDismissed };
}

function Target({ banner }: { banner: Announcement }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { target_url: path, link, target_button_text: text } = banner;
  const keyword = labels.find((label) => label === text);
  // The match with `labels` is exact: "ver" is translated, while " Ver más " is shown as "Ver
  // más". An empty or blank text falls back to a general label, one for a path and another for a
  // link.
  const label = keyword
    ? t(`common.announcementButtons.${keyword}`)
    : text?.trim() || t(path ? 'user.notices.go' : 'user.notices.view');
  // Below the `sm` width the button isn't displayed, which leaves the room to the message and the
  // close button.
  const classes =
    'hidden min-h-8 shrink-0 items-center rounded-full bg-white/20 px-4 text-sm font-semibold hover:bg-white/30 sm:flex';

  // A path wins over a link when an announcement has both.
  if (path) {
    return (
      <button type="button" className={classes} onClick={() => openTarget(path, navigate)}>
        {label}
      </button>
    );
  }
  // A link that `isSafeHttpUrl` turns down gives no button, and its address never gets into
  // `href`.
  return isSafeHttpUrl(link) ? (
    <a href={link} className={classes}>
      {label}
    </a>
  ) : null;
}

interface BannerProps {
  banner: Announcement;
  /**
   * Position in the list, from 0, handed to the stylesheet as `--place`.
   */
  place: number;
  /** Called when the exit animation of a closed banner has ended. */
  onGone: () => void;
}

function Banner({ banner, place, onGone }: BannerProps) {
  const { t, language } = useTranslation();
  // `onAnimationEnd` asks for this, because other animations of the bar, or of elements inside it,
  // end there as well and must not remove it.
  const [isLeaving, setIsLeaving] = useState(false);
  // Whether a narrow screen shows the message in full instead of cut to one line. From `sm` on the
  // text wraps anyway and the toggle ignores the pointer.
  const [isWhole, setIsWhole] = useState(false);
  const { title, message } = announcementTexts(banner, language);
  // The cast only satisfies the type checker. An unknown type gives undefined here and takes the
  // look of `general`.
  const { icon, color } = kinds[banner.type as keyof typeof kinds] ?? kinds.general;
  const close = () => {
    // Stored before the animation starts, so the dismissal doesn't depend on the animation
    // reaching its end.
    addAnnouncementKeys('dismissedAnnouncements', [announcementKey(banner)]);
    setIsLeaving(true);
  };
  return (
    <li
      ref={returnsFocus}
      className={`banner ${color}`}
      style={{ '--place': place } as CSSProperties}
      data-leaving={isLeaving || undefined}
      onAnimationEnd={() => isLeaving && onGone()}
    >
      <Icon name={icon} size={20} />
      <p className="relative min-w-0 flex-1 text-sm sm:flex sm:flex-wrap sm:gap-x-2">
        <strong className="block font-semibold">{title}</strong>
        <span aria-hidden className="hidden sm:inline">
          •
        </span>
        <button
          type="button"
          aria-expanded={isWhole}
          onClick={() => setIsWhole(!isWhole)}
          className={`block w-full text-left after:absolute after:inset-0 sm:pointer-events-none sm:w-auto sm:whitespace-normal ${isWhole ? '' : 'truncate'}`}
        >
          {message}
        </button>
      </p>
      <Target banner={banner} />
      <button
        type="button"
        aria-label={t('common.close')}
        onClick={close}
        className={`-my-1 flex size-11 shrink-0 items-center justify-center rounded-full hover:bg-white/20 ${isWhole ? 'sticky top-0 self-start' : ''}`}
      >
        <Icon name="close" size={20} />
      </button>
    </li>
  );
}

/**
 * Created once, outside the component: a new ref function at each render would make React detach
 * and attach it every time.
 */
const takeRoom = keepPageBelow('--announcements-height');

/** Announcements of the staff, above everything else on the screen. The page begins below them. */
export default function AnnouncementBanners() {
  const { due, dropDismissed } = useDueBanners();
  if (due.length === 0) return null;
  return (
    <ul ref={takeRoom} className="banners">
      {due.map((banner, place) => (
        <Banner
          key={announcementKey(banner)}
          banner={banner}
          place={place}
          onGone={dropDismissed}
        />
      ))}
    </ul>
  );
}
