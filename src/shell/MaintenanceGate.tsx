/*
 * Decides what maintenance changes for the routes passed in as children. `screen` picks an element
 * to hand to `KeepPage`, or undefined when the user may go on. Beside the children, privileged
 * users with a verified session get the badge, and everybody else gets a bar at the top. The badge
 * and the maintenance screen are linked by the `previewing` state: one turns it on, the other off.
 */
import { type ReactNode, Suspense, useState } from 'react';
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
import { lazyPart } from '@/ui/lazyPart';
import { KeepPage } from './KeepPage';
import { keepPageBelow } from './keepPageBelow';
import { LoadingPage } from './LoadingPage';
import { MaintenanceScreen } from './MaintenanceScreen';

const MaintenanceBadge = lazyPart(async () => ({
  default: (await import('./MaintenanceBadge')).MaintenanceBadge,
}));

/**
 * Compared with the whole pathname, so '/login' is public but '/login/' or a path below it isn't.
 */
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

/**
 * Made once, outside the component: a ref function with a new identity would be detached and
 * attached again on each render.
 */
const takeRoom = keepPageBelow('--maintenance-height');

function PublicNotice() {
  const { t } = useTranslation();
  const text = t('maintenance.public');
  if (!text) return null;
  return (
    <p
      ref={takeRoom}
      className="fixed inset-x-0 top-0 z-90 flex items-center justify-center gap-2 bg-warning px-4 pt-[max(0.5rem,env(safe-area-inset-top))] pb-2 text-[min(0.875rem,5vw)] leading-snug font-semibold text-on-warning"
    >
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

  // The order of the checks matters. An admin's preview comes before the exemptions, or it would
  // never show. With maintenance on, a signed-out visitor passes at '/login' but gets the
  // maintenance screen at '/dashboard'; a tester at '/dashboard' sees the loading page until the
  // roles arrive, then the children.
  const screen = () => {
    if (!isOn) return undefined;
    // Keeps the maintenance screen from flashing up for a privileged user whose roles are still
    // loading. Without a user id there are no roles to wait for.
    if (!isPublic && userId && roles.isPending) return <LoadingPage />;
    if (isAdmin && previewing) {
      return <MaintenanceScreen isGlobal onExitPreview={() => setPreviewing(false)} />;
    }
    if (isPrivileged || isPublic) return undefined;
    return <MaintenanceScreen isGlobal isSignedIn={userId !== undefined} />;
  };
  return (
    <KeepPage under={screen()}>
      {children}
      {isOn && isPrivileged && isVerified && (
        <Suspense>
          <MaintenanceBadge isAdmin={isAdmin} onPreview={() => setPreviewing(true)} />
        </Suspense>
      )}
      {isOn && !isPrivileged && <PublicNotice />}
    </KeepPage>
  );
}
