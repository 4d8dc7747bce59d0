import type { Session } from '@supabase/supabase-js';
import { type ComponentType, lazy, type ReactNode, Suspense, useState } from 'react';
import { matchPath, Navigate, Route, Routes } from 'react-router';
import { usePreferencesStore } from '@/core/preferences';
import type { ModuleId } from '@/core/system/settings';
import { loadTexts, type Namespace, storedLanguage } from '@/core/texts';
import { redirectFor, type Visitors } from '@/shell/guards';
import { LoadingPage } from '@/shell/LoadingPage';
import { ModuleGate } from '@/shell/ModuleGate';
import { PageTransition, useShownLocation } from '@/shell/PageTransition';
import { StaffRouteGuard } from '@/shell/StaffRouteGuard';

interface Page {
  path: string;
  /** The page is its module's default export. */
  load: () => Promise<{ default: ComponentType }>;
  /** Catalogues fetched together with the page, so that it never shows without its texts. */
  texts?: Namespace[];
  /** Left out: for signed-in users. `welcome`: open, or for visitors `only`. */
  visitors?: Visitors;
  module?: ModuleId;
  staff?: boolean;
}

const table: Page[] = [
  { path: '/', load: () => import('@/pages/public/landing/Landing'), visitors: 'only' },
  {
    path: '/dashboard',
    load: () => import('@/pages/home/Dashboard'),
    texts: ['dashboard'],
  },
  {
    path: '/login',
    load: () => import('@/pages/auth/Login'),
    texts: ['auth', 'landing'],
    visitors: 'only',
  },
  {
    path: '/signup',
    load: () => import('@/pages/auth/SignUp'),
    texts: ['auth', 'landing'],
    visitors: 'only',
  },
  {
    path: '/verify-email',
    load: () => import('@/pages/auth/VerifyEmail'),
    texts: ['auth'],
    visitors: 'only',
  },
  {
    path: '/email-confirmed',
    load: () => import('@/pages/auth/EmailConfirmed'),
    texts: ['auth'],
    visitors: 'welcome',
  },
  {
    path: '/forgot-password',
    load: () => import('@/pages/auth/ForgotPassword'),
    texts: ['auth'],
    visitors: 'welcome',
  },
  {
    path: '/reset-password',
    load: () => import('@/pages/auth/ResetPassword'),
    texts: ['auth'],
    visitors: 'welcome',
  },
  {
    path: '/onboarding',
    load: () => import('@/pages/auth/onboarding/Onboarding'),
    texts: ['onboarding', 'dashboard'],
  },
  {
    path: '/finance',
    load: () => import('@/modules/finance/FinancePage'),
    texts: [
      'accountOptions',
      'addAccountModal',
      'calendar',
      'dashboard',
      'finance',
      'financeFilters',
      'financeForms',
      'financeOnboarding',
      'financePage',
      'transactionDetails',
      'transactionModal',
    ],
    module: 'finance',
  },
  {
    path: '/settings',
    load: () => import('@/pages/home/settings/Settings'),
    texts: ['settings', 'dashboard'],
  },
  {
    path: '/settings/finance',
    load: () => import('@/modules/finance/FinanceSettings'),
    texts: [
      'addCategoryModal',
      'categoryIcons',
      'finance',
      'financeFilters',
      'financeForms',
      'financeNotices',
      'financeSettings',
      'recurringTransactionModal',
    ],
    module: 'finance',
  },
  {
    path: '/terms',
    load: () => import('@/pages/public/Terms'),
    texts: ['legal', 'appInfo'],
    visitors: 'welcome',
  },
  {
    path: '/privacy',
    load: () => import('@/pages/public/Privacy'),
    texts: ['legal', 'appInfo'],
    visitors: 'welcome',
  },
  {
    path: '/cookies',
    load: () => import('@/pages/public/Cookies'),
    texts: ['legal', 'appInfo'],
    visitors: 'welcome',
  },
  { path: '/open', load: () => import('@/pages/public/Bounce'), visitors: 'welcome' },
  { path: '/error/:code', load: () => import('@/pages/ErrorPage'), visitors: 'welcome' },
  { path: '*', load: () => import('@/pages/ErrorPage'), visitors: 'welcome' },
];

const fetched = new Map<string, ComponentType>();

async function fetchPage({ path, load, texts = [], module, staff }: Page) {
  const [page] = await Promise.all([
    load(),
    (module || staff) && import('./allStyles.css'),
    ...texts.map((name) => loadTexts(storedLanguage(), name)),
  ]);
  fetched.set(path, page.default);
  return page;
}

const pages = table.map((page) => ({ ...page, Late: lazy(() => fetchPage(page)) }));

/** React holds a lazy page back for 300 ms, even one that is there already: that one is drawn directly. */
function PageContent({ path, Late }: (typeof pages)[number]) {
  const [Content] = useState(() => fetched.get(path) ?? Late);
  return <Content />;
}

const pageAt = (pathname: string) => table.find(({ path }) => matchPath(path, pathname));

/** Fetches a page while the gates in front of it are still being asked. */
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
  page: Page;
  userId: string | undefined;
  children: ReactNode;
}

export function AppRoutes({ session }: { session: Session | null }) {
  const { shown, leaving } = useShownLocation();
  const needsOnboarding = usePreferencesStore(
    ({ confirmed, preferences }) => confirmed && preferences.hasCompletedOnboarding !== true,
  );
  const redirect = redirectFor(shown, {
    visitors: pageAt(shown.pathname)?.visitors,
    isSignedIn: session !== null,
    needsOnboarding,
  });
  if (redirect) return <Navigate to={redirect} replace />;

  return (
    <PageTransition key={shown.pathname} leaving={leaving}>
      <Suspense fallback={<LoadingPage />}>
        <Routes location={shown}>
          {pages.map((page) => (
            <Route
              key={page.path}
              path={page.path}
              element={
                <Guarded page={page} userId={session?.user.id}>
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
