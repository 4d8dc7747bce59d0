import type { Session } from '@supabase/supabase-js';
import { type ComponentType, lazy } from 'react';
import { NavigationListener } from '@/shell/NavigationListener';
import { NotificationIsland } from '@/shell/NotificationIsland';
import { SyncStatusPill } from '@/shell/SyncStatusPill';
import { ToastHost } from '@/shell/ToastHost';
import { GlobalSearchModal } from '@/ui/chrome/search/GlobalSearchModal';

export type Overlay = ComponentType<{ session: Session | null }>;

const AnnouncementBanners = lazy(() => import('@/shell/AnnouncementBanners'));
const ConflictDialog = lazy(() => import('@/shell/ConflictDialog'));
const PushPrompt = lazy(() => import('@/shell/PushPrompt'));

/** Mounted on every screen, also while a gate is shut or the platform rests. */
export const alwaysThere: Overlay[] = [NavigationListener, SyncStatusPill, ConflictDialog];

/** Above the pages, such as announcements. */
export const abovePages: Overlay[] = [AnnouncementBanners];

/** Beside the pages: prompts, toasts, the island, the global search. */
export const besidePages: Overlay[] = [
  PushPrompt,
  NotificationIsland,
  ToastHost,
  GlobalSearchModal,
];
