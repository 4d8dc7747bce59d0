/*
 * Shows the avatar as a button that opens a menu for the console, the settings, switching accounts
 * and logging out. Whether the menu is open is its only state; a press outside, Escape, or focus
 * that moves elsewhere closes it. Entries that go to a page close the menu themselves, while those
 * that end the session hand over to the caller's actions.
 */
import { type FocusEvent, type KeyboardEvent, useEffect, useId, useRef, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { whenPageIdle } from '@/core/platform/idle';
import { loadTexts, useTranslation } from '@/core/texts';
import { initialsOf } from '../avatar';
import { Icon } from '../Icon';
import { UserAvatar } from '../UserAvatar';
import type { Profile } from './profile';

export interface AccountMenuProps {
  profile?: Profile;
  /** Offers the way to the administration console and back. */
  isAdmin?: boolean;
  /** Takes the place of the menu. */
  onProfileClick?: () => void;
  /**
   * Replaces going to `/settings`.
   */
  onSettingsClick?: () => void;
  onSwitchAccountClick?: () => void;
  onLogoutClick?: () => void;
  /** While the session ends. */
  isBusy?: boolean;
}

export function AccountMenu({
  profile,
  isAdmin,
  onProfileClick,
  onSettingsClick,
  onSwitchAccountClick,
  onLogoutClick,
  isBusy,
}: AccountMenuProps) {
  const { t, language } = useTranslation();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const [isOpen, setIsOpen] = useState(false);
  const place = useRef<HTMLDivElement>(null);
  const avatar = useRef<HTMLButtonElement>(null);
  const menuId = useId();

  // The menu opens with its words, though no first screen needs them.
  useEffect(() => void whenPageIdle().then(() => loadTexts(language, 'settings')), [language]);

  // Listens on the document only while the menu is open; the cleanup runs on closing and on
  // unmounting.
  useEffect(() => {
    if (!isOpen) return undefined;
    const closeOutside = ({ target }: MouseEvent) => {
      // `place` includes the avatar. If a press on it counted as outside, the menu would close on
      // mousedown and the click that follows would open it again.
      if (!place.current?.contains(target as Node)) setIsOpen(false);
    };
    document.addEventListener('mousedown', closeOutside);
    return () => document.removeEventListener('mousedown', closeOutside);
  }, [isOpen]);

  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (key !== 'Escape' || !isOpen) return;
    setIsOpen(false);
    // The focused entry disappears with the menu, so without this the keyboard user would lose
    // their place on the page.
    avatar.current?.focus();
  };
  const onBlur = ({ relatedTarget }: FocusEvent) => {
    // `relatedTarget` is null when nothing receives the focus, as when the window loses it or a
    // browser doesn't focus pressed buttons. Closing then could remove an entry before its click
    // arrives.
    if (relatedTarget && !place.current?.contains(relatedTarget)) setIsOpen(false);
  };
  const goTo = (path: string) => () => {
    setIsOpen(false);
    navigate(path);
  };
  // A dialog gives the focus back to the avatar: by then the menu is gone.
  const leaveBy = (action?: () => void) => () => {
    // Comes before the action, so that a dialog opened by it finds the avatar focused. This
    // doesn't close the menu, as the avatar lies inside `place`; focus that then moves into a
    // dialog outside does, through `onBlur`.
    avatar.current?.focus();
    action?.();
  };
  // An exact match: on a path below `/admin` the entry still leads to `/admin`, not back to the
  // dashboard.
  const isConsole = pathname === '/admin';

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only notices what its buttons get
    <div ref={place} className="relative" onKeyDown={onKeyDown} onBlur={onBlur}>
      <button
        ref={avatar}
        type="button"
        // The initials too, so that whoever speaks to the device can say what they see.
        aria-label={`${initialsOf(profile)}: ${t('common.bars.account')}`}
        aria-expanded={isOpen}
        aria-controls={isOpen ? menuId : undefined}
        onClick={onProfileClick ?? (() => setIsOpen(!isOpen))}
        className="relative flex rounded-full transition after:absolute after:-inset-0.5 hover:brightness-110 active:scale-95"
      >
        <UserAvatar user={profile ?? null} size={40} />
      </button>
      {isOpen && (
        <div id={menuId} aria-busy={isBusy} className="account-menu aria-busy:animate-breathe">
          {isAdmin && (
            <MenuEntry
              icon="admin_panel_settings"
              text={isConsole ? 'Modo Usuario' : 'Panel de Admin'}
              onPress={goTo(isConsole ? '/dashboard' : '/admin')}
            />
          )}
          <MenuEntry
            icon="settings"
            text={t('settings.title').replace('.', '')}
            onPress={onSettingsClick ?? goTo('/settings')}
          />
          <MenuEntry
            icon="switch_account"
            text={t('settings.switchAccount')}
            onPress={leaveBy(onSwitchAccountClick)}
          />
          <MenuEntry
            icon="logout"
            text={t('settings.logout')}
            onPress={leaveBy(onLogoutClick)}
            className="text-error"
          />
        </div>
      )}
    </div>
  );
}

interface MenuEntryProps {
  icon: string;
  text: string;
  onPress: () => void;
  className?: string;
}

const MenuEntry = ({ icon, text, onPress, className = '' }: MenuEntryProps) => (
  <button type="button" onClick={onPress} className={`account-menu-entry ${className}`}>
    <Icon name={icon} size={22} />
    {text}
  </button>
);
