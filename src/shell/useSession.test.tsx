// @vitest-environment jsdom
import { renderHook, waitFor } from '@testing-library/react';
import { useLayoutEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { SESSION_KEY } from '@/core/auth/session';
import { useSession } from './useSession';

/**
 * The device and the mocked client give the same session, so both sources agree on the user.
 */
const session = { user: { id: 'ana' }, access_token: 'a' };

vi.mock('@/core/data/database', () => ({
  db: {
    auth: {
      getSession: async () => ({ data: { session } }),
      onAuthStateChange: () => ({ data: { subscription: { unsubscribe() {} } } }),
    },
    from: () => ({ select: () => ({ eq: async () => ({ data: [], error: null }) }) }),
  },
}));

test('a session that a link brings while the page is being rendered opens it', async () => {
  const { result } = renderHook(() => {
    // A layout effect runs after the hook has read its initial state but before its `useEffect`,
    // just when a link's session could slip in unnoticed.
    useLayoutEffect(() => localStorage.setItem(SESSION_KEY, JSON.stringify(session)), []);
    return useSession();
  });
  // The first render found nothing on the device, so the session may not count as checked yet.
  expect(result.current).toEqual({ session: null, checked: false });
  await waitFor(() => expect(result.current).toEqual({ session, checked: true }));
});
