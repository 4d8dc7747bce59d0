import type { ReactNode } from 'react';
import { Navigate } from 'react-router';
import { hasStaffRole, useUserRoles } from '@/core/system/settings';
import { KeepPage } from './KeepPage';
import { LoadingPage } from './LoadingPage';

interface StaffRouteGuardProps {
  userId: string | undefined;
  children: ReactNode;
}

/** Sends users who aren't staff to the dashboard. The console would be empty: the database gives them no rows. */
export function StaffRouteGuard({ userId, children }: StaffRouteGuardProps) {
  const roles = useUserRoles(userId);
  const screen = () => {
    if (hasStaffRole(roles.data)) return undefined;
    // The cached roles may lack a role that has just been granted: wait for the server's answer.
    if (userId && (roles.isPending || roles.isFetching)) return <LoadingPage />;
    return <Navigate to="/dashboard" replace />;
  };
  return <KeepPage under={screen()}>{children}</KeepPage>;
}
