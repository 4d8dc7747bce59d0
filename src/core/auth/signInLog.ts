import { db } from '../data/database';
import { within } from '../within';

const PATIENCE_MS = 1000;

/** Enters a sign-in in the account's log. The sign-in never waits long for this, nor fails because of it. */
export const recordSignIn = (action: 'user_login' | 'user_login_2fa') =>
  within(PATIENCE_MS, db.rpc('log_audit_action', { p_action: action }));
