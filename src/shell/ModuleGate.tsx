/*
 * Closes the pages of one module while the module is off or the whole platform is in maintenance.
 * Visitors without a session and users whose roles allow a bypass still see the children.
 */
import type { ReactNode } from 'react';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import {
  canBypassMaintenance,
  findModule,
  isMaintenanceOn,
  isModuleActive,
  type ModuleId,
  useModules,
  useSystemSettings,
  useUserRoles,
} from '@/core/system/settings';
import { KeepPage } from './KeepPage';
import { LoadingPage } from './LoadingPage';
import { MaintenanceScreen } from './MaintenanceScreen';

interface ModuleGateProps {
  moduleId: ModuleId;
  children: ReactNode;
}

export function ModuleGate({ moduleId, children }: ModuleGateProps) {
  const userId = getCurrentUserId();
  const isVisitor = userId === NOBODY;
  const roles = useUserRoles(isVisitor ? undefined : userId);
  const modules = useModules();
  const settings = useSystemSettings();

  const inMaintenance = isMaintenanceOn(settings.data);
  const isClosed = inMaintenance || !isModuleActive(findModule(modules.data, moduleId));
  // While the roles are pending, a closed module shows the loading page instead of a refusal that
  // might be withdrawn. With only the module off, a user without the bypass then gets the notice
  // for a section, since `inMaintenance` is false.
  const screen = () => {
    if (!isClosed || isVisitor || canBypassMaintenance(roles.data)) return undefined;
    return roles.isPending ? <LoadingPage /> : <MaintenanceScreen isGlobal={inMaintenance} />;
  };
  return <KeepPage under={screen()}>{children}</KeepPage>;
}
