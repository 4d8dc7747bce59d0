import type { Session } from '@supabase/supabase-js';
import { type ComponentType, lazy, type ReactNode, Suspense, useEffect, useState } from 'react';
import { matchRoutes, Navigate, Route, Routes } from 'react-router';
import { loadPart } from '@/core/platform/loadPart';
import { usePreferencesStore } from '@/core/preferences';
import { loadTexts, storedLanguage } from '@/core/texts';
import { prerenderedPage } from '@/pages/prerender/prerenderedPage';
import { redirectFor } from '@/shell/guards';
import { LoadingPage } from '@/shell/LoadingPage';
import { ModuleGate } from '@/shell/ModuleGate';
import { PageTransition, takeLostFocus, useShownLocation } from '@/shell/PageTransition';
import { BAR_TEXTS, type PageRoute } from '@/shell/pageRoute';
import { StaffRouteGuard } from '@/shell/StaffRouteGuard';

interface Page {
  route: PageRoute;
  /** False for the start, sign-in and legal pages, for which `styles.css` has all classes. */
  needsAllStyles: boolean;
}

const folders = import.meta.glob<PageRoute[]>(
  ['./modules/*/routes.ts', './pages/*/routes.ts', './admin/routes.ts'],
  { eager: true, import: 'default' },
);

const fetched = new Map<string, ComponentType>();

async function fetchPage({ route, needsAllStyles }: Page) {
  const { path, load, texts = [], visitors } = route;
  const parts = () =>
    Promise.all([
      load(),
      needsAllStyles && import('./allStyles.css'),
      ...[...texts, ...(visitors ? [] : BAR_TEXTS)].map((name) =>
        loadTexts(storedLanguage(), name),
      ),
    ]);
  // A reload would empty the prerendered sign-in form, which may be filled in already.
  const [page] = await loadPart(parts, { mayFail: !prerenderedPage()?.querySelector('form') });
  fetched.set(path, page.default);
  return page;
}

const pages = Object.entries(folders).flatMap(([file, routes]) =>
  routes.map((route) => {
    const page = { route, needsAllStyles: !(route.visitors && file.startsWith('./pages/')) };
    return { ...page, path: route.path, Lazy: lazy(() => fetchPage(page)) };
  }),
);

/** React shows a lazy page up to 300 ms late, even if its code is loaded, so a loaded page is rendered directly. */
function PageContent({ path, Lazy }: (typeof pages)[number]) {
  const [Content] = useState(() => fetched.get(path) ?? Lazy);
  useEffect(takeLostFocus, []);
  return <Content />;
}

const pageAt = (pathname: string) => matchRoutes(pages, pathname)?.[0]?.route;

/** Fetches a page's code while the gates still wait for the server. */
export function preloadPage(pathname: string) {
  const page = pageAt(pathname);
  if (page) void fetchPage(page).catch(() => {});
}

function Guarded({ page, userId, children }: GuardedProps) {
  if (page.staff) return <StaffRouteGuard userId={userId}>{children}</StaffRouteGuard>;
  if (page.module) return <ModuleGate moduleId={page.module}>{children}</ModuleGate>;
  return children;
}

interface GuardedProps {
  page: PageRoute;
  userId: string | undefined;
  children: ReactNode;
}

export function AppRoutes({ session }: { session: Session | null }) {
  const { shown, leaving } = useShownLocation();
  const needsOnboarding = usePreferencesStore(
    ({ confirmed, preferences }) => confirmed && preferences.hasCompletedOnboarding !== true,
  );
  const route = pageAt(shown.pathname)?.route;
  const redirect = redirectFor(shown, {
    visitors: route?.visitors,
    isSignedIn: session !== null,
    // Staff may reset their own onboarding in the console, and must be able to go on there.
    needsOnboarding: needsOnboarding && !route?.staff,
  });
  if (redirect) {
    const state = route?.isMailed && { next: shown.pathname };
    return <Navigate to={redirect} replace state={state} />;
  }

  return (
    <PageTransition key={shown.pathname} leaving={leaving}>
      <Suspense fallback={<LoadingPage />}>
        <Routes location={shown}>
          {pages.map((page) => (
            <Route
              key={page.path}
              path={page.path}
              element={
                <Guarded page={page.route} userId={session?.user.id}>
                  <PageContent {...page} />
                </Guarded>
              }
            />
          ))}
        </Routes>
      </Suspense>
    </PageTransition>
  );
}
