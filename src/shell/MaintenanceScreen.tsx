import { lazy, Suspense } from 'react';
import { LoadingPage } from './LoadingPage';
import type { MaintenanceProps } from './MaintenancePage';

const MaintenancePage = lazy(() => import('./MaintenancePage'));

/** Comes when it is needed, which is seldom. */
export const MaintenanceScreen = (props: MaintenanceProps) => (
  <Suspense fallback={<LoadingPage />}>
    <MaintenancePage {...props} />
  </Suspense>
);
