import { db } from '../data/database';
import { within } from '../within';

const PATIENCE_MS = 1000;

/** For the account's own log; whoever signs in never waits long for it, nor fails because of it. */
export const recordSignIn = (action: 'user_login' | 'user_login_2fa') =>
  within(PATIENCE_MS, db.rpc('log_audit_action', { p_action: action }));
