/*
 * Shows the admin area to those with a viewer record and sends others back to the dashboard. The
 * `tab` parameter of the address is the one source for the open tab: the rules in tabToOpen turn
 * it into a permitted tab, from which the group, the panel and the layout are derived. Choosing a
 * tab only changes the address, and the next render follows. PinGate wraps the panel but not the
 * navigation.
 */
import { type ComponentType, Suspense, useEffect, useState } from 'react';
import { Navigate, useSearchParams } from 'react-router';
import { useTranslation } from '@/core/texts';
import { LoadingPage } from '@/shell/LoadingPage';
import { TopAppBar } from '@/ui/chrome/TopAppBar';
import { lazyPart } from '@/ui/lazyPart';
import { Tabs } from '@/ui/Tabs';
import { useNeedsPin } from './data/pin';
import { useViewer } from './data/viewer';
import { AdminPinSetupModal } from './pin/AdminPinSetupModal';
import { PinGate } from './pin/PinGate';
import { type TabId, tabToOpen, type Viewer, visibleGroups } from './rules/tabs';
import { Loading } from './shared/layout';
import { UsersPanel } from './users/UsersPanel';

/**
 * The users tab is left out because it takes props and is rendered directly. The Record type makes
 * a new TabId without a panel a compile error, and each panel is loaded when it is first shown.
 */
const PANELS: Record<Exclude<TabId, 'users'>, ComponentType> = {
  'owner-metrics': lazyPart(() => import('./reports/AdminOwnerMetricsTab')),
  moderation: lazyPart(() => import('./moderation/AdminModerationTab')),
  support: lazyPart(() => import('./desk/AdminSupportTab')),
  announcements: lazyPart(() => import('./announcements/AdminAnnouncementsTab')),
  settings: lazyPart(() => import('./settings/AdminSettingsTab')),
  audit: lazyPart(() => import('./reports/AdminAuditTab')),
  status: lazyPart(() => import('./reports/AdminStatusTab')),
  debug: lazyPart(() => import('./debug/AdminDebugTab')),
};

/**
 * Waits for the viewer before deciding, or an admin would be redirected while the query is still
 * running.
 */
export default function AdminDashboard() {
  const { data: viewer, isPending } = useViewer();
  if (isPending) return <LoadingPage />;
  return viewer ? <AdminDashboardView viewer={viewer} /> : <Navigate to="/dashboard" replace />;
}

function AdminDashboardView({ viewer }: { viewer: Viewer }) {
  const { t } = useTranslation();
  const [params, setParams] = useSearchParams();
  // Held here because the main element is keyed by tab and remounts on a change; the search text
  // thus survives a visit to another tab.
  const [searchUserEmail, setSearchUserEmail] = useState('');
  const showPinSetup = useNeedsPin(viewer.isAdmin);

  const asked = params.get('tab');
  const activeTab = tabToOpen(asked, viewer);
  // A missing parameter counts as 'users', so a bare address that opens the users tab is left as
  // it is. If the parameter names a tab that tabToOpen doesn't return, the address is rewritten.
  const isCorrected = activeTab !== (asked ?? 'users');
  useEffect(() => {
    // Replaces the history entry, since going back to the uncorrected address would only trigger
    // the correction again.
    if (isCorrected) setParams({ tab: activeTab }, { replace: true });
  }, [isCorrected, activeTab, setParams]);

  const groups = visibleGroups(viewer);
  const group = groups.find(({ tabs }) => tabs.some(({ id }) => id === activeTab)) ?? groups[0];
  // Undefined when no visible group holds the active tab; then neither the users panel nor a lazy
  // one is rendered.
  const tab = group?.tabs.find(({ id }) => id === activeTab)?.id;
  const Panel = tab && tab !== 'users' ? PANELS[tab] : undefined;
  // The desk fills the screen and scrolls inside itself.
  const fill = tab === 'support' ? 'flex min-h-0 flex-1 flex-col' : 'pb-8';

  const openTab = (next?: string) => {
    // Adds a history entry, so Back returns to the previous tab. Choosing the open tab again, or a
    // group without tabs, does nothing.
    if (next && next !== activeTab) setParams({ tab: next });
  };

  return (
    <div className={tab === 'support' ? 'flex h-dvh min-h-136 flex-col' : undefined}>
      <div className="shrink-0">
        <TopAppBar title="Admin" />
      </div>
      <nav className="page-column space-y-1">
        <Tabs
          label={t('adminPage.sections')}
          tabs={groups.map(({ id, icon }) => ({
            value: id,
            icon,
            label: t(`adminPage.groups.${id}`),
          }))}
          value={group?.id ?? 'gestion'}
          onChange={(chosen) => openTab(groups.find(({ id }) => id === chosen)?.tabs[0]?.id)}
        />
        <Tabs<string>
          key={group?.id}
          variant="underline"
          label={t('adminPage.tools')}
          tabs={
            group?.tabs.map(({ id, icon, label }) => ({ value: id, icon, label: t(label) })) ?? []
          }
          value={activeTab}
          onChange={openTab}
          className="md:*:flex-none"
        />
      </nav>
      <PinGate>
        <main key={tab} className={`page-column animate-fade-in py-4 ${fill}`}>
          {tab === 'users' && (
            <UsersPanel
              viewer={viewer}
              search={searchUserEmail}
              onSearchChange={setSearchUserEmail}
            />
          )}
          <Suspense fallback={<Loading />}>{Panel && <Panel />}</Suspense>
        </main>
      </PinGate>
      {showPinSetup && <AdminPinSetupModal />}
    </div>
  );
}
