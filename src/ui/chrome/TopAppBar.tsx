import { Suspense, useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { useNotificationStore } from '@/core/notices/history';
import { getCurrentUserId, NOBODY } from '@/core/session';
import { roleNames, useUserRoles } from '@/core/settings';
import type { TextKey } from '@/core/texts';
import { useRunOnce } from '../useRunOnce';
import { signOut, switchAccount } from './accountActions';
import { useUnseenAnnouncements } from './announcements';
import { usePendingInvites } from './invitations';
import {
  InvitationsModal,
  loadDrawer,
  loadInvitations,
  NotificationsDrawer,
  useLateDialog,
} from './lateDialogs';
import { useProfile } from './profile';
import { useStreakStore } from './streaks';
import { TopAppBarView } from './TopAppBarView';
import { useLogoutGuard } from './useLogoutGuard';

export function greetingAt(hour: number): TextKey {
  if (hour >= 5 && hour < 12) return 'common.goodMorning';
  return hour >= 12 && hour < 19 ? 'common.goodAfternoon' : 'common.goodEvening';
}

/** The streak belongs to the two pages that extend one. */
function useStreakBadge() {
  const { pathname } = useLocation();
  const { reload, ...streaks } = useStreakStore();
  useEffect(reload, [reload]);
  if (pathname === '/fitness') {
    return {
      showStreak: true,
      activeStreak: streaks.fitnessStreak,
      isActive: streaks.fitnessActive,
    };
  }
  return {
    showStreak: pathname === '/selfcare',
    activeStreak: streaks.selfCareStreak,
    isActive: streaks.selfCareActive,
  };
}

function useIsStaff() {
  const userId = getCurrentUserId();
  const roles = useUserRoles(userId === NOBODY ? undefined : userId);
  return roleNames(roles.data).some((name) => name === 'admin' || name === 'support');
}

interface TopAppBarProps {
  title?: string;
  onBack?: () => void;
}

/** The bar at the start of every page, with what it opens. */
export function TopAppBar({ title, onBack }: TopAppBarProps) {
  const [greetingKey] = useState(() => greetingAt(new Date().getHours()));
  const announcements = useUnseenAnnouncements();
  const unreadNotices = useNotificationStore(
    ({ notifications }) => notifications.filter(({ read }) => !read).length,
  );
  const invites = usePendingInvites();
  const drawer = useLateDialog(loadDrawer);
  const invitations = useLateDialog(loadInvitations);
  const { confirmLogout, modal } = useLogoutGuard();
  const leaving = useRunOnce();

  return (
    <>
      <TopAppBarView
        title={title}
        onBack={onBack}
        greetingKey={greetingKey}
        profile={useProfile()}
        unreadCount={announcements.count + unreadNotices}
        pendingInvitesCount={invites.data?.length}
        showBubble={announcements.isNew}
        {...useStreakBadge()}
        isAdmin={useIsStaff()}
        onNotificationsClick={drawer.open}
        onCollaborationClick={invitations.open}
        onSwitchAccountClick={() => void leaving.run(switchAccount)}
        onLogoutClick={() => confirmLogout(() => leaving.run(signOut))}
      />
      <Suspense>
        {drawer.isMounted && <NotificationsDrawer {...drawer.dialog} />}
        {invitations.isMounted && <InvitationsModal {...invitations.dialog} />}
      </Suspense>
      {modal}
    </>
  );
}
