/*
 * Draws the top bar from props alone: search, back, greeting or title, streak, invitations, bell
 * and account menu. Optional props decide which parts appear, and presses go to the callbacks.
 * Search is the exception: without a callback it sends a window event that any listener can pick
 * up. BarButton and StreakBadge turn numbers into a visible mark and a label for screen readers.
 */
import type { ReactNode } from 'react';
import { type TextKey, useTranslation } from '@/core/texts';
import { Icon } from '../Icon';
import { AccountMenu, type AccountMenuProps } from './AccountMenu';

/**
 * Whatever TopAppBarView doesn't take out by name goes on to AccountMenu. A prop added here for
 * the bar must therefore be destructured too, or it ends up in the menu's props.
 */
interface TopAppBarViewProps extends AccountMenuProps {
  /**
   * With a title the greeting shrinks to a small line above it; without one the greeting is the
   * main text and the bar has no h1.
   */
  title?: string | undefined;
  /**
   * Besides adding the button, it takes room from the streak, which then needs a wider screen to
   * appear.
   */
  onBack?: (() => void) | undefined;
  greetingKey?: TextKey;
  unreadCount?: number;
  /**
   * May be undefined while the invitations load; the default turns that into 0, which shows no
   * badge.
   */
  pendingInvitesCount?: number | undefined;
  /** Points at the bell for what staff have just announced. */
  showBubble?: boolean;
  showStreak?: boolean;
  /**
   * The default of 0 covers undefined but not null, so the badge is given activeStreak || 0.
   */
  activeStreak?: number | null;
  /** The streak was extended today. */
  isActive?: boolean;
  onSearchOpen?: () => void;
  onNotificationsClick?: () => void;
  /**
   * Without it the invitations button is left out, whereas the bell stays even without its
   * callback.
   */
  onCollaborationClick?: () => void;
}

const openSearch = () => window.dispatchEvent(new Event('open-global-search'));

/**
 * The bell shows a plain dot from one unread item on, and the number itself is only in its
 * description. The bubble depends on showBubble alone and can go while the dot stays.
 */
export function TopAppBarView({
  title,
  onBack,
  greetingKey = 'common.hello',
  unreadCount = 0,
  pendingInvitesCount = 0,
  showBubble = false,
  showStreak = false,
  activeStreak = 0,
  isActive = false,
  onSearchOpen = openSearch,
  onNotificationsClick,
  onCollaborationClick,
  ...account
}: TopAppBarViewProps) {
  const { t } = useTranslation();
  return (
    <>
      <div className="top-bar-place">
        <header className="top-bar">
          <BarButton icon="search" title={t('search.open')} onPress={onSearchOpen} />
          {onBack && <BarButton icon="arrow_back" title={t('common.back')} onPress={onBack} />}
          <div className="min-w-0 flex-1 px-1 text-[length:min(1rem,var(--gutter)*5)]">
            <p
              className={
                title
                  ? 'truncate text-[0.75em] leading-snug font-medium text-on-surface-variant uppercase'
                  : 'truncate font-semibold'
              }
            >
              {t(greetingKey)}
            </p>
            {title && <h1 className="truncate leading-tight font-bold">{title}</h1>}
          </div>
          {showStreak && (
            <StreakBadge
              days={activeStreak || 0}
              isActive={isActive}
              className={onBack ? 'sm:flex' : 'min-[23rem]:flex'}
            />
          )}
          {onCollaborationClick && (
            <BarButton
              icon="group_add"
              title={t('collaboration.pendingTitle')}
              badge={pendingInvitesCount}
              onPress={onCollaborationClick}
            />
          )}
          <div className="relative">
            <BarButton
              icon="notifications"
              title={t('user.notifications')}
              description={
                unreadCount > 0 ? t('common.bars.unread', { n: unreadCount }) : undefined
              }
              onPress={onNotificationsClick}
            >
              {unreadCount > 0 && <span className="bar-dot" />}
            </BarButton>
            {showBubble && (
              <span role="status" className="bar-bubble">
                <Icon name="campaign" size={16} />
                {t('user.announcements.new')}
              </span>
            )}
          </div>
          <AccountMenu {...account} />
        </header>
      </div>
      <div className="top-bar-room" />
    </>
  );
}

interface BarButtonProps {
  icon: string;
  title: string;
  /** A number shown on the button; its name says it too. */
  badge?: number;
  /**
   * Read out in addition to the name, but not shown; when undefined, the attribute is left off.
   */
  description?: string | undefined;
  onPress?: (() => void) | undefined;
  /**
   * Drawn after the icon and badge; the bell puts its dot here.
   */
  children?: ReactNode;
}

/**
 * A badge of 3 on "Invitations" gives the label "Invitations: 3", while the tooltip keeps the
 * plain title. At 0 both the number and the suffix are left out.
 */
function BarButton({ icon, title, badge = 0, description, onPress, children }: BarButtonProps) {
  return (
    <button
      type="button"
      title={title}
      aria-label={badge > 0 ? `${title}: ${badge}` : title}
      aria-description={description}
      onClick={onPress}
      className="control-header-action text-on-surface-variant"
    >
      <Icon name={icon} />
      {badge > 0 && <span className="bar-badge">{badge}</span>}
      {children}
    </button>
  );
}

interface StreakBadgeProps {
  /**
   * Can be 0, which is drawn like any other number.
   */
  days: number;
  isActive: boolean;
  /** From which width on there is room for it beside the title. */
  className: string;
}

/**
 * Starts out hidden, so className has to bring a flex class for some width or the badge never
 * appears. The img role with its label makes a screen reader say the sentence about the streak
 * instead of a bare number.
 */
function StreakBadge({ days, isActive, className }: StreakBadgeProps) {
  const { t } = useTranslation();
  return (
    <span
      role="img"
      aria-label={t('common.bars.streak', { n: days })}
      className={`hidden min-w-7 shrink-0 flex-col items-center rounded-full px-0.5 py-1 text-[length:calc(var(--gutter)*3)] leading-none font-bold tabular-nums sm:h-9 sm:flex-row sm:gap-1 sm:px-2.5 sm:text-[length:calc(var(--gutter)*3.5)] ${className} ${isActive ? 'bg-amber-500/20 text-amber-600' : 'bg-surface-container text-on-surface-variant'}`}
    >
      <Icon
        name="local_fire_department"
        size={20}
        filled={isActive}
        className={isActive ? 'animate-breathe' : ''}
      />
      {days}
    </span>
  );
}
