import { lazy, type ReactNode, Suspense, useState } from 'react';
import { useLocation } from 'react-router';
import {
  hasAdminRole,
  hasBetaTesterRole,
  isMaintenanceOn,
  useSystemSettings,
  useUserRoles,
} from '@/core/system/settings';
import { useTranslation } from '@/core/texts';
import { useIsVerified } from '@/core/totp/verifiedSession';
import { Icon } from '@/ui/Icon';
import { LoadingPage } from './LoadingPage';
import { MaintenanceScreen } from './MaintenanceScreen';

const MaintenanceBadge = lazy(async () => ({
  default: (await import('./MaintenanceBadge')).MaintenanceBadge,
}));

const publicPaths = [
  '/',
  '/login',
  '/terms',
  '/privacy',
  '/cookies',
  '/verify-email',
  '/forgot-password',
  '/reset-password',
];

function PublicNotice() {
  const { t } = useTranslation();
  const text = t('maintenance.public');
  if (!text) return null;
  return (
    <p className="fixed top-3 left-1/2 z-50 flex w-max max-w-[calc(100%-2rem)] -translate-x-1/2 items-center gap-2 rounded-full bg-warning px-4 py-2 text-sm font-semibold text-on-warning shadow-lg">
      <Icon name="handyman" size={18} />
      {text}
    </p>
  );
}

interface MaintenanceGateProps {
  userId: string | undefined;
  children: ReactNode;
}

export function MaintenanceGate({ userId, children }: MaintenanceGateProps) {
  const { pathname } = useLocation();
  const settings = useSystemSettings();
  const roles = useUserRoles(userId);
  const isVerified = useIsVerified();
  const [previewing, setPreviewing] = useState(false);

  const isOn = isMaintenanceOn(settings.data);
  const isPublic = publicPaths.includes(pathname);
  const isAdmin = hasAdminRole(roles.data);
  const isPrivileged = isAdmin || hasBetaTesterRole(roles.data);

  if (isOn && !isPublic && userId && roles.isPending) return <LoadingPage />;
  if (isOn && isAdmin && previewing) {
    return <MaintenanceScreen isGlobal onExitPreview={() => setPreviewing(false)} />;
  }
  if (isOn && !isPrivileged && !isPublic) return <MaintenanceScreen isGlobal />;
  // The pages keep their place in the tree: a switch during somebody's work must not reset them.
  return (
    <>
      {children}
      {isOn && isPrivileged && isVerified && (
        <Suspense>
          <MaintenanceBadge isAdmin={isAdmin} onPreview={() => setPreviewing(true)} />
        </Suspense>
      )}
      {isOn && !isPrivileged && <PublicNotice />}
    </>
  );
}
