import { useEffect } from 'react';
import { markSavedAccountSignedOut } from '@/core/auth/accounts';
import { getCurrentUserId } from '@/core/auth/session';
import { onSessionRefusal } from '@/core/auth/sessionRefusals';
import { db } from '@/core/data/database';
import { forgetVerified } from '@/core/totp/verifiedSession';

/** Several requests of a page may be refused at the same time, but it signs out only once. */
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

/**
 * Signs out when the server says that another device has ended this session, and asks for the code when a second
 * factor was set up there.
 */
export function useSessionRefusals() {
  useEffect(
    () =>
      onSessionRefusal((refusal) => {
        if (refusal === 'session_ended') void leave();
        else if (refusal === 'code_required') forgetVerified();
      }),
    [],
  );
}
