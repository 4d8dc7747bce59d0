import type { Session } from '@supabase/supabase-js';
import { type ComponentType, createElement } from 'react';
import { NOBODY } from '@/core/auth/session';
import { useOfflineStore } from '@/core/offline';
import { whenPageIdle } from '@/core/platform/idle';
import { isPushAvailable } from '@/core/push/available';
import { remindersNeeded } from '@/modules/academic';
import { UnsentWorkouts } from '@/modules/fitness';
import { NavigationListener } from '@/shell/NavigationListener';
import { NotificationIsland } from '@/shell/NotificationIsland';
import { ToastHost } from '@/shell/ToastHost';
import { SyncStatusPill } from '@/sync/SyncStatusPill';
import { GlobalSearchModal } from '@/ui/chrome/search/GlobalSearchModal';
import { lazyPart } from '@/ui/lazyPart';

export type Overlay = ComponentType<{ session: Session | null }>;

/** For overlays that show nothing at first: their code is loaded after the first screen. */
const lazyWhenIdle = (load: () => Promise<{ default: Overlay }>) =>
  lazyPart(() => whenPageIdle().then(load));

const forUsers = (Component: Overlay): Overlay =>
  function ForUsers({ session }) {
    return session && createElement(Component, { session });
  };

const AnnouncementBanners = lazyWhenIdle(() => import('@/shell/AnnouncementBanners'));
/** Resolves once the user has to be asked about a queued write, which is seldom. */
const questionRaised = () =>
  new Promise<void>((resolve) => {
    const look = ({ conflicts, stuck } = useOfflineStore.getState()) => {
      if (conflicts.length + stuck.length === 0) return;
      stop();
      resolve();
    };
    const stop = useOfflineStore.subscribe((state) => look(state));
    look();
  });

const ConflictDialog = forUsers(
  lazyWhenIdle(async () => {
    await questionRaised();
    return import('@/sync/ConflictDialog');
  }),
);
const PushPrompt = forUsers(
  lazyWhenIdle(async () =>
    isPushAvailable() ? import('@/shell/PushPrompt') : { default: () => null },
  ),
);
const LiveChanges = forUsers(
  lazyWhenIdle(async () => {
    const { useLiveChanges } = await import('@/core/data/liveChanges');
    return {
      default: ({ session }) => {
        useLiveChanges(session?.user.id ?? NOBODY);
        return null;
      },
    };
  }),
);
/**
 * Visitors have no search, but Ctrl+K must not open the browser's own either. The key drops what one user has typed
 * before the next one signs in.
 */
const Search: Overlay = ({ session }) =>
  createElement(GlobalSearchModal, { key: session?.user.id });

/** Removes the copies of a self-care history that was cleared on another device. */
const SelfCareClearings = forUsers(
  lazyWhenIdle(async () => {
    const { useClearings } = await import('@/modules/selfcare/data/clearings');
    return {
      default: () => {
        useClearings();
        return null;
      },
    };
  }),
);

const ClassReminders = forUsers(
  lazyWhenIdle(async () => {
    await remindersNeeded();
    const { useClassReminders } = await import('@/modules/academic/data/reminders');
    return {
      default: () => {
        useClassReminders();
        return null;
      },
    };
  }),
);

/** Mounted on every screen, also while a gate is shut or maintenance is on. */
export const alwaysThere: Overlay[] = [
  NavigationListener,
  SyncStatusPill,
  ConflictDialog,
  LiveChanges,
];

/** Rendered before the pages. */
export const abovePages: Overlay[] = [AnnouncementBanners];

/** Rendered after the pages. */
export const besidePages: Overlay[] = [
  PushPrompt,
  NotificationIsland,
  ToastHost,
  UnsentWorkouts,
  SelfCareClearings,
  ClassReminders,
  Search,
];
