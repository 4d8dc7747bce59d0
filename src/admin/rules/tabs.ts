/*
 * Decides which tabs of the console a staff member sees and which one opens. toViewer first
 * reduces the roles to a few flags, and mayOpen holds the one access rule on top of them. Both
 * visibleGroups and tabToOpen go by that rule, so a tab that is hidden from a viewer is also
 * refused when the address asks for it.
 */
import type { TextKey } from '@/core/texts';

export interface Viewer {
  id: string;
  /** Owners too. */
  isAdmin: boolean;
  isOwner: boolean;
  isSupportOnly: boolean;
}

/** Undefined for somebody who is not staff. */
export function toViewer(id: string, roles: readonly string[]): Viewer | undefined {
  const isOwner = roles.includes('owner');
  // Ownership implies administration, so somebody with both 'admin' and 'support' is not support
  // only.
  const isAdmin = isOwner || roles.includes('admin');
  if (!isAdmin && !roles.includes('support')) return undefined;
  return { id, isAdmin, isOwner, isSupportOnly: !isAdmin };
}

/**
 * The literal ids feed TabId, while the check at the end holds each label to an existing text key.
 */
const GROUPS = [
  {
    id: 'direccion',
    icon: 'workspace_premium',
    tabs: [{ id: 'owner-metrics', label: 'adminPage.ownerMetrics', icon: 'query_stats' }],
  },
  {
    id: 'gestion',
    icon: 'manage_accounts',
    tabs: [
      { id: 'users', label: 'admin.dashboard.users', icon: 'group' },
      { id: 'moderation', label: 'admin.moderation.navLabel', icon: 'verified_user' },
    ],
  },
  {
    id: 'comunicacion',
    icon: 'forum',
    tabs: [
      { id: 'support', label: 'admin.support.liveChat', icon: 'support_agent' },
      { id: 'announcements', label: 'admin.layout.announcements', icon: 'campaign' },
    ],
  },
  {
    id: 'sistema',
    icon: 'settings',
    tabs: [
      { id: 'settings', label: 'admin.settings.title', icon: 'settings' },
      { id: 'audit', label: 'admin.audit.title', icon: 'history' },
    ],
  },
  {
    id: 'diagnostico',
    icon: 'health_metrics',
    tabs: [
      { id: 'status', label: 'admin.status.title', icon: 'monitor_heart' },
      { id: 'debug', label: 'admin.debug.title', icon: 'bug_report' },
    ],
  },
] as const satisfies {
  id: string;
  icon: string;
  tabs: { id: string; label: TextKey; icon: string }[];
}[];

type ConsoleTab = (typeof GROUPS)[number]['tabs'][number];
export type TabId = ConsoleTab['id'];

/**
 * The owner's tab is tested first, because isAdmin would otherwise open it to administrators.
 */
function mayOpen(tab: string, viewer: Viewer) {
  if (tab === 'owner-metrics') return viewer.isOwner;
  return viewer.isAdmin || tab === 'users' || tab === 'support';
}

/**
 * The cast gives the tabs of all groups one element type to filter. Groups left empty are dropped:
 * support staff keep two groups with one tab each.
 */
export const visibleGroups = (viewer: Viewer) =>
  GROUPS.map(({ id, icon, tabs }) => ({
    id,
    icon,
    tabs: (tabs as readonly ConsoleTab[]).filter((tab) => mayOpen(tab.id, viewer)),
  })).filter(({ tabs }) => tabs.length > 0);

/** The tab that opens for the one that the address asks for. */
export function tabToOpen(asked: string | null, viewer: Viewer): string {
  if (asked && mayOpen(asked, viewer)) return asked;
  // Support staff fall back to their own tab, except after asking for the owner's, which leads to
  // users.
  return viewer.isSupportOnly && asked !== 'owner-metrics' ? 'support' : 'users';
}
