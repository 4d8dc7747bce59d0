// Reads the rows of settings, modules and roles without making requests, so that small pages can load it.

export type SystemSettings = Record<string, unknown>;
export type ModuleId =
  'finance' | 'projects' | 'calendar' | 'fitness' | 'recipes' | 'academic' | 'selfcare';

interface ModuleRow {
  id: string;
  name: string | null;
  is_active: unknown;
}

interface Role {
  name?: unknown;
}
interface RoleRow extends Role {
  roles?: Role | Role[] | null;
}

/** The names that the console writes. A module's row may have another id, and is then found by this name. */
export const MODULE_DISPLAY_NAMES: Record<ModuleId, string> = {
  finance: 'Finanzas',
  projects: 'Proyectos',
  calendar: 'Calendario',
  fitness: 'Fitness',
  recipes: 'Recetas',
  academic: 'Académico',
  selfcare: 'Cuidado Personal',
};

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A setting that holds an object, or its JSON text; an unreadable one counts as absent. */
export function readSetting(
  settings: SystemSettings | undefined,
  key: string,
): Record<string, unknown> | undefined {
  return asObject(settings?.[key]);
}

export function asObject(value: unknown): Record<string, unknown> | undefined {
  if (typeof value !== 'string') return isObject(value) ? value : undefined;
  try {
    const parsed: unknown = JSON.parse(value);
    return isObject(parsed) ? parsed : undefined;
  } catch {
    return undefined;
  }
}

/** A whole number from its leading digits, 0 when there are none. */
export const readVersion = (value: unknown) => Number.parseInt(String(value), 10) || 0;

/** Switches are stored as booleans, numbers or texts, and some texts have quotes around them: `"on"`. */
function plainText(value: string) {
  return value.trim().toLowerCase().replace(/^["']/, '').replace(/["']$/, '');
}

export function isMaintenanceOn(settingsOrValue: unknown): boolean {
  const value =
    isObject(settingsOrValue) && 'maintenance_mode' in settingsOrValue
      ? settingsOrValue.maintenance_mode
      : settingsOrValue;
  if (typeof value === 'string') return ['true', '1', 'yes', 'on'].includes(plainText(value));
  return value === true || value === 1;
}

export function isModuleActive(row: Pick<ModuleRow, 'is_active'> | null | undefined): boolean {
  const value = row?.is_active;
  if (typeof value === 'string') return !['false', '0', 'off', 'no'].includes(plainText(value));
  return value !== false && value !== 0;
}

export function findModule(rows: readonly ModuleRow[] | undefined, id: ModuleId) {
  const names = [id, MODULE_DISPLAY_NAMES[id].toLowerCase()];
  return rows?.find((row) => row.id === id || names.includes(row.name?.toLowerCase() ?? ''));
}

/** A row names its role itself, or has one or several in `roles`. */
export function roleNames(rows: unknown): string[] {
  if (!Array.isArray(rows)) return [];
  return (rows as RoleRow[])
    .flatMap((row) => [row, row?.roles].flat())
    .map((role) => role?.name)
    .filter((name) => typeof name === 'string');
}

const hasRole = (rows: unknown, ...wanted: string[]) =>
  roleNames(rows).some((name) => wanted.includes(name));

export const hasAdminRole = (rows: unknown) => hasRole(rows, 'admin', 'owner');
export const hasBetaTesterRole = (rows: unknown) => hasRole(rows, 'beta_tester');
export const hasStaffRole = (rows: unknown) => hasRole(rows, 'admin', 'owner', 'support');
export const canBypassMaintenance = (rows: unknown) =>
  hasAdminRole(rows) || hasBetaTesterRole(rows);

/** Whether version `a` is at least version `b`; an unknown version stops nobody. */
export function compareVersions(a?: string | null, b?: string | null): boolean {
  if (!a || !b) return true;
  const [left, right] = [a, b].map((version) => version.split('.').map(readVersion));
  if (!left || !right) return true;
  for (let i = 0; i < Math.max(left.length, right.length); i++) {
    const difference = (left[i] ?? 0) - (right[i] ?? 0);
    if (difference !== 0) return difference > 0;
  }
  return true;
}
