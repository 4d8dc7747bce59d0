import { getCurrentUserId } from '@/core/auth/session';
import { allRows, must, refresh } from '@/core/data';
import { db } from '@/core/data/database';
import { type ConsoleUser, displayName } from '../rules/users';
import { adminPost, consoleQuery, logAudit, useConsoleQuery } from './requests';

const usersQuery = consoleQuery('users', async () => {
  // Few accounts have a role: joining here spares the server a lookup for each of thousands.
  const [roles, links, rows] = await Promise.all([
    must(db.from('app_roles').select('id, name').order('name')),
    allRows(db.from('app_user_roles').select('user_id, role_id')),
    allRows(
      db
        .from('app_users')
        .select('id, email, full_name, is_suspended, created_at')
        .order('created_at', { ascending: false }),
    ),
  ]);
  const held = new Set(links.map(({ user_id, role_id }) => `${user_id} ${role_id}`));
  const users = rows.map(
    (row): ConsoleUser => ({
      ...row,
      full_name: displayName(row.full_name, row.email),
      roles: roles.filter((role) => held.has(`${row.id} ${role.id}`)),
    }),
  );
  return { users, roles };
});

export const useUsers = () => useConsoleQuery(usersQuery);

const accountQuery = (id: string) =>
  consoleQuery(`account_${id}`, async () => {
    const [account, held, confirmation] = await Promise.all([
      must(db.from('app_users').select('full_name, email, is_suspended').eq('id', id).single()),
      must(db.from('app_user_roles').select('role:app_roles(id, name)').eq('user_id', id)),
      db.rpc('admin_is_email_confirmed', { target_user_id: id }),
    ]);
    return {
      ...account,
      full_name: displayName(account.full_name, account.email),
      roles: held.map(({ role }) => role),
      isConfirmed: confirmation.data ?? undefined,
    };
  });

/** The account as it is now; the list may be hours old. */
export const useAccount = (id: string) => useConsoleQuery(accountQuery(id));

/** Asks the row back: row-level security answers an update that it refuses with no row and no error. */
const updateAccount = (id: string, changes: { full_name: string } | { is_suspended: boolean }) =>
  must(db.from('app_users').update(changes).eq('id', id).select('id').single());

/** Stores the name that is there already, unless somebody is changing it at this moment. */
async function touchName(id: string) {
  const { full_name } = await must(db.from('app_users').select('full_name').eq('id', id).single());
  const row = db.from('app_users').update({ full_name }).eq('id', id);
  await must(full_name === null ? row.is('full_name', null) : row.eq('full_name', full_name));
}

async function changeRoles(user_id: string, granted: string[], withdrawn: string[]) {
  const links = () => db.from('app_user_roles');
  if (granted.length > 0) {
    const rows = granted.map((role_id) => ({ user_id, role_id }));
    await must(links().upsert(rows, { ignoreDuplicates: true }));
  }
  if (withdrawn.length === 0) return;
  await must(links().delete().eq('user_id', user_id).in('role_id', withdrawn));
  // A refused delete is no error either.
  const left = await must(
    links().select('role_id').eq('user_id', user_id).in('role_id', withdrawn),
  );
  if (left.length > 0) throw new Error('The role was not withdrawn');
}

async function saveAddress(id: string, new_email: string) {
  const stored = await must(db.from('app_users').select('email').eq('id', id).single());
  // The form may show another one, for instance after a save that failed half way; the log names every change.
  if (stored.email === new_email.toLowerCase()) return;
  await must(db.rpc('admin_update_user_email', { target_user_id: id, new_email }));
}

interface UserChanges {
  /** Only when it was typed: the user may have changed it meanwhile. */
  full_name?: string;
  /** Only when it was typed. */
  email?: string;
  /** By id, only those that were ticked or unticked: a colleague may have changed the others. */
  roles: Record<string, boolean>;
}

export async function saveUser(id: string, { full_name, email, roles }: UserChanges) {
  const roleIds = Object.keys(roles);
  try {
    if (email) await saveAddress(id, email);
    await changeRoles(
      id,
      roleIds.filter((role) => roles[role]),
      roleIds.filter((role) => !roles[role]),
    );
    // Last, and also without a new name, because this is the change that the user's open pages hear of.
    await (full_name === undefined ? touchName(id) : updateAccount(id, { full_name }));
    // The database records this for other accounts; an own one might be saved by the profile page.
    if (id === getCurrentUserId()) await logAudit('update_user_info', { target: id });
  } finally {
    refresh([usersQuery, accountQuery(id)]);
  }
}

export async function setSuspended(id: string, is_suspended: boolean) {
  await updateAccount(id, { is_suspended });
  refresh([usersQuery]);
  if (!is_suspended) return;
  adminPost(`/api/admin/notifications/users/${id}/suspend`).catch((error) =>
    console.error('Push error:', error),
  );
}

export async function sendPasswordReset(id: string, email: string) {
  // First, because a mail can't be taken back when its line in the log is refused or lost.
  await must(db.rpc('log_audit_action', { p_action: 'reset_password_requested', p_target_id: id }));
  const { error } = await db.auth.resetPasswordForEmail(email);
  if (error) throw error;
}
