import { Suspense } from 'react';
import { lazyPart } from '@/ui/lazyPart';
import { LoadingPage } from './LoadingPage';
import type { MaintenanceProps } from './MaintenancePage';

const MaintenancePage = lazyPart(() => import('./MaintenancePage'));

/** Comes when it is needed, which is seldom. */
export const MaintenanceScreen = (props: MaintenanceProps) => (
  <Suspense fallback={<LoadingPage />}>
    <MaintenancePage {...props} />
  </Suspense>
);
