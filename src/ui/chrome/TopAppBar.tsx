/*
 * Gathers what the top bar shows and does, and leaves the drawing to TopAppBarView. Counts come
 * from the history store, the announcements and the invitations; the streak depends on the current
 * path. The drawer and the invitations sheet are imported on demand and rendered beside the bar,
 * as is the dialog of the logout guard.
 */
import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { signOut, switchAccount } from '@/core/auth/signOut';
import { useNotificationStore } from '@/core/notices/history';
import { hasStaffRole, useUserRoles } from '@/core/system/settings';
import { useToday } from '../useClock';
import { useLazyDialog } from '../useLazyDialog';
import { useRunOnce } from '../useRunOnce';
import { useUnseenAnnouncements } from './announcements';
import { greetingAt } from './greeting';
import { usePendingInvites } from './invitations';
import { useProfile } from './profile';
import { useStreakStore } from './streaks';
import { TopAppBarView } from './TopAppBarView';
import { useLogoutGuard } from './useLogoutGuard';

/** The streak belongs to the two pages that extend one. */
function useStreakBadge() {
  const { pathname } = useLocation();
  // Reload is split off, so that the effect can depend on it and the rest holds just the streak
  // values.
  const { reload, ...streaks } = useStreakStore();
  const today = useToday();
  // biome-ignore lint/correctness/useExhaustiveDependencies: on a new day the streak isn't extended yet
  useEffect(reload, [reload, today]);
  if (pathname === '/fitness') {
    return {
      showStreak: true,
      activeStreak: streaks.fitnessStreak,
      isActive: streaks.fitnessActive,
    };
  }
  // Also the result for pages without a badge: they get the self-care values with showStreak
  // false. Paths are compared whole, so '/fitness/plan' shows none.
  return {
    showStreak: pathname === '/selfcare',
    activeStreak: streaks.selfCareStreak,
    isActive: streaks.selfCareActive,
  };
}

function useIsStaff() {
  const userId = getCurrentUserId();
  // The marker for nobody signed in is turned into undefined, so it is never passed on as a user
  // id.
  const roles = useUserRoles(userId === NOBODY ? undefined : userId);
  return hasStaffRole(roles.data);
}

interface TopAppBarProps {
  title?: string;
  onBack?: () => void;
}

/** The bar at the start of every page, with what it opens. */
export function TopAppBar({ title, onBack }: TopAppBarProps) {
  // Worked out once, on mount: a bar mounted at 11:59 keeps the greeting for hour 11 past noon.
  const [greetingKey] = useState(() => `common.${greetingAt(new Date().getHours())}` as const);
  const announcements = useUnseenAnnouncements();
  // Added to the unseen announcements for the bell: 3 unread notices and 2 unseen announcements
  // make 5.
  const unreadNotices = useNotificationStore(
    ({ notifications }) => notifications.filter(({ read }) => !read).length,
  );
  const invites = usePendingInvites();
  const drawer = useLazyDialog(
    async () => (await import('./NotificationsDrawer')).NotificationsDrawer,
  );
  const invitations = useLazyDialog(
    async () => (await import('./InvitationsModal')).InvitationsModal,
  );
  // Signing out is handed over as a callback, so it waits for the guard. Its modal has to be
  // rendered below for the guard to show anything.
  const { confirmLogout, modal } = useLogoutGuard();
  // One runner for switching account and signing out, so either of them makes the account menu
  // busy.
  const leaving = useRunOnce();

  // Some props call hooks right in the markup. They must stay unconditional, or the order of hooks
  // would change between renders.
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
        isBusy={leaving.isRunning}
      />
      {drawer.dialog}
      {invitations.dialog}
      {modal}
    </>
  );
}
