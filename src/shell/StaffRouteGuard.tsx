import type { ReactNode } from 'react';
import { Navigate } from 'react-router';
import { hasStaffRole, useUserRoles } from '@/core/system/settings';
import { KeepPage } from './KeepPage';
import { LoadingPage } from './LoadingPage';

interface StaffRouteGuardProps {
  userId: string | undefined;
  children: ReactNode;
}

/** Spares others a console that the database would leave empty for them. */
export function StaffRouteGuard({ userId, children }: StaffRouteGuardProps) {
  const roles = useUserRoles(userId);
  const screen = () => {
    if (hasStaffRole(roles.data)) return undefined;
    // The roles that the device remembers may be older than one that has just been granted.
    if (userId && (roles.isPending || roles.isFetching)) return <LoadingPage />;
    return <Navigate to="/dashboard" replace />;
  };
  return <KeepPage under={screen()}>{children}</KeepPage>;
}
