import { finderOf } from '@/core/formats';
import type { Viewer } from './tabs';

export interface Role {
  id: string;
  name: string;
}

export interface ConsoleUser {
  id: string;
  email: string | null;
  /** Never empty. */
  full_name: string;
  is_suspended: boolean;
  created_at: string;
  roles: Role[];
}

/** The stored name, else one made from the address: `team.lead_ops@…` is Team Lead Ops. */
export const displayName = (name: string | null, email: string | null) =>
  name?.trim() ||
  (email?.split('@')[0] ?? '').replace(/[._-]/g, ' ').replace(/\b[a-z]/g, (a) => a.toUpperCase()) ||
  'Usuario';

export function searchUsers(users: ConsoleUser[], text: string) {
  const isFound = finderOf(text);
  return users.filter(({ email }) => isFound(email));
}

export interface GrowthPoint {
  /** The month, as `2026-03`. */
  name: string;
  Total: number;
}

/** The number of users at the end of each month that brought new ones, by the device's clock. */
export function growthSeries(users: readonly Pick<ConsoleUser, 'created_at'>[]): GrowthPoint[] {
  const joined = new Map<string, number>();
  for (const { created_at } of users) {
    const date = new Date(created_at);
    const month = `${date.getFullYear()}-${String(date.getMonth() + 1).padStart(2, '0')}`;
    joined.set(month, (joined.get(month) ?? 0) + 1);
  }
  let total = 0;
  return [...joined.keys()].sort().map((name) => {
    total += joined.get(name) ?? 0;
    return { name, Total: total };
  });
}

/** As the database decides it: an owner's account is for owners, an administrator's for administrators. */
export function mayManage(viewer: Viewer, { roles }: Pick<ConsoleUser, 'roles'>) {
  const holds = (role: string) => roles.some(({ name }) => name === role);
  if (holds('owner')) return viewer.isOwner;
  return viewer.isAdmin || !holds('admin');
}
