import { Suspense } from 'react';
import { lazyPart } from '@/ui/lazyPart';
import { LoadingPage } from './LoadingPage';
import type { MaintenanceProps } from './MaintenancePage';

const MaintenancePage = lazyPart(() => import('./MaintenancePage'));

/** The maintenance page, whose code is loaded only when it is needed. */
export const MaintenanceScreen = (props: MaintenanceProps) => (
  <Suspense fallback={<LoadingPage />}>
    <MaintenancePage {...props} />
  </Suspense>
);
