import { useEffect } from 'react';
import { markSavedAccountSignedOut } from '@/core/auth/accounts';
import { getCurrentUserId } from '@/core/auth/session';
import { onSessionRefusal } from '@/core/auth/sessionRefusals';
import { db } from '@/core/data/database';
import { forgetVerified } from '@/core/totp/verifiedSession';

/** A page's requests are refused all at once; it signs out once. */
let isLeaving = false;

async function leave() {
  if (isLeaving) return;
  isLeaving = true;
  await Promise.allSettled([
    markSavedAccountSignedOut(getCurrentUserId()),
    db.auth.signOut({ scope: 'local' }),
  ]);
  isLeaving = false;
}

/** Follows what was decided on another device: the session was ended, or a second factor set up. */
export function useSessionRefusals() {
  useEffect(
    () =>
      onSessionRefusal((refusal) => {
        if (refusal === 'session_ended') void leave();
        else forgetVerified();
      }),
    [],
  );
}
