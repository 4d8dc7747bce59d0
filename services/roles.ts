/*
 * Links an account to a role, both looked up by what a person would type. The lookups come before
 * the insert, so an unknown address or role changes nothing and gets an error of its own.
 */
import type { Database } from './types.ts';

/** Gives an account a staff role; the answer is a sentence for whoever asked. */
export const grantRole = (database: Database, email: string, role: string): Promise<string> =>
  database.asPlatform(async (sql) => {
    // Capitals and surrounding spaces in the given address don't matter.
    const [user] = await sql<{ id: string }>('select id from auth.users where lower(email) = $1', [
      email.trim().toLowerCase(),
    ]);
    if (!user) throw new Error(`There is no account with the address ${email}.`);

    const roles = await sql<{ id: string; name: string }>('select id, name from app_roles');
    const chosen = roles.find(({ name }) => name === role);
    if (!chosen) {
      const names = roles.map(({ name }) => name).sort();
      throw new Error(`There is no role "${role}". The roles are ${names.join(', ')}.`);
    }
    // A link that exists already is skipped where the table keeps such pairs unique.
    await sql(
      'insert into app_user_roles (user_id, role_id) values ($1, $2) on conflict do nothing',
      [user.id, chosen.id],
    );
    return `${email} now has the role ${role}.`;
  });
