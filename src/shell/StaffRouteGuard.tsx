import type { ReactNode } from 'react';
import { Navigate } from 'react-router';
import { hasStaffRole, useUserRoles } from '@/core/system/settings';
import { LoadingPage } from './LoadingPage';

interface StaffRouteGuardProps {
  userId: string | undefined;
  children: ReactNode;
}

/** Spares others a console that the database would leave empty for them. */
export function StaffRouteGuard({ userId, children }: StaffRouteGuardProps) {
  const roles = useUserRoles(userId);
  if (userId && roles.isPending) return <LoadingPage />;
  return hasStaffRole(roles.data) ? children : <Navigate to="/dashboard" replace />;
}
