/*
 * Shows the announcements marked persistent as cards, each coloured by its type and worded in the
 * user's language. The list comes from a hook shared with the top bar; announcements with another
 * display type are left out here. A card gets a button only if its address passes the URL check.
 */
import { useNavigate } from 'react-router';
import { isSafeHttpUrl, openTarget } from '@/core/security';
import { type Announcement, announcementTexts } from '@/core/system/announcements';
import { useTranslation } from '@/core/texts';
import { useAnnouncements } from '@/ui/chrome/announcements';
import { Icon } from '@/ui/Icon';

/**
 * Partial makes a lookup possibly undefined, so the compiler accounts for types without a row
 * here; those take the campaign icon and the primary colour.
 */
const STYLES: Partial<Record<string, { icon: string; color: string }>> = {
  info: { icon: 'info', color: 'text-blue-500' },
  warning: { icon: 'warning', color: 'text-amber-600' },
  success: { icon: 'check_circle', color: 'text-green-600' },
  error: { icon: 'error', color: 'text-error' },
  changelog: { icon: 'new_releases', color: 'text-purple-500' },
};

const getAnnouncementStyle = (type: string) =>
  STYLES[type] ?? { icon: 'campaign', color: 'text-primary' };

/** The top bar keeps the list current. */
export function Announcements() {
  // Until there is a list the default is an empty array, and the component renders nothing.
  const { announcements = [] } = useAnnouncements();
  return announcements
    .filter(({ display_type }) => display_type === 'persistent')
    .map((one) => <AnnouncementCard key={one.id} announcement={one} />);
}

function AnnouncementCard({ announcement }: { announcement: Announcement }) {
  const { t, language } = useTranslation();
  const navigate = useNavigate();
  const { title, message } = announcementTexts(announcement, language);
  // The text colour on the card also drives its border and background, which are tints of the
  // current colour; the texts inside reset theirs to stay readable.
  const { icon, color } = getAnnouncementStyle(announcement.type);
  const { target_url, link } = announcement;
  // The target wins over the link, and an empty target counts as none. The button's label and icon
  // test target_url as well, so they match the address that was picked.
  const address = target_url || link;
  return (
    <article
      className={`flex animate-fade-in gap-3 rounded-2xl border border-current/20 bg-current/8 p-4 ${color}`}
    >
      <Icon name={icon} />
      <div className="min-w-0 text-on-surface wrap-anywhere">
        <h2 className="font-bold">{title}</h2>
        <p className="text-sm whitespace-pre-line">{message}</p>
        {isSafeHttpUrl(address) && (
          <button
            type="button"
            onClick={() => openTarget(address, navigate)}
            className="-mb-2 flex min-h-11 items-center gap-1 text-sm font-semibold hover:underline"
          >
            {t(target_url ? 'dashboard.goToPage' : 'dashboard.viewDetails')}
            <Icon name={target_url ? 'arrow_forward' : 'open_in_new'} size={18} />
          </button>
        )}
      </div>
    </article>
  );
}
