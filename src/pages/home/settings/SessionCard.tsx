/*
 * Draws one signed-in device as a list item with its name, last activity and IP address. The card
 * keeps no state: a press on it calls onOpen, and the button for ending the session calls onEnd.
 * The current session is tinted and carries a label where the others have that button, so it can't
 * be ended from here.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { PillButton } from '@/ui/PillButton';
import type { DeviceSession } from './sessions';
import { formatLastActive } from './sessionTimes';
import { describeUserAgent, deviceIconFor } from './userAgent';

interface SessionCardProps {
  session: DeviceSession;
  /**
   * Blocks the end button; the list passes the same value to each card, so one request in progress
   * blocks them all.
   */
  isBusy: boolean;
  /**
   * Changes the button's text, and is true only on the card whose own session is being ended.
   */
  isEnding: boolean;
  onOpen: () => void;
  onEnd: () => void;
}

export function SessionCard({ session, isBusy, isEnding, onOpen, onEnd }: SessionCardProps) {
  const { t } = useTranslation();
  const { user_agent, is_current, updated_at, ip_address, lat, lng } = session;
  // The name is also part of the end button's aria-label, since several cards show the same
  // visible text and a screen reader needs to tell them apart.
  const name = describeUserAgent(user_agent, t);
  return (
    <li
      className={`relative rounded-2xl border p-4 transition-colors hover:bg-surface-container ${is_current ? 'border-primary/40 bg-primary/8' : 'border-outline-variant/60'}`}
    >
      <div className="flex flex-wrap items-center justify-end gap-3">
        <IconTile icon={deviceIconFor(user_agent)} />
        <div className="min-w-0 flex-1 basis-20">
          {/* The button covers the whole card; the one beside it stands above. */}
          <button
            type="button"
            onClick={onOpen}
            className="text-left font-semibold after:absolute after:inset-0 after:rounded-2xl"
          >
            {name}
          </button>
          <p className="text-sm text-on-surface-variant">{formatLastActive(updated_at, t)}</p>
        </div>
        {is_current ? (
          <span className="shrink-0 rounded-full bg-primary/15 px-2.5 py-1 text-xs font-semibold text-primary">
            {t('settings.sessions.current')}
          </span>
        ) : (
          <PillButton
            tone="error"
            className="relative"
            disabled={isBusy}
            aria-label={`${t('settings.sessions.revoke')}: ${name}`}
            onClick={onEnd}
          >
            {t(isEnding ? 'settings.sessions.revoking' : 'settings.sessions.revoke')}
          </PillButton>
        )}
      </div>
      <div className="mt-3 flex flex-wrap items-center justify-between gap-x-3 text-sm text-on-surface-variant">
        <span className="min-w-0 truncate">IP: {ip_address || t('settings.sessions.unknown')}</span>
        <span className="flex shrink-0 items-center">
          {t(lat && lng ? 'settings.sessions.detailsAndMap' : 'settings.sessions.details')}
          <Icon name="chevron_right" size={20} />
        </span>
      </div>
    </li>
  );
}
