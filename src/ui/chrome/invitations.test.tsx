// @vitest-environment jsdom
import 'fake-indexeddb/auto';
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { queryClient } from '@/core/data';
import { configureOfflineSync } from '@/core/offline';
import {
  loseConnection,
  refuse,
  serveTables,
  signInAs,
  type TableCall,
} from '@/core/testing/tables';
import { useRespondToInvite, useSendCollaborationInvite } from './invitations';

// Wires the shared query client to the offline layer once, before any test in this file runs a
// mutation through that same client.
configureOfflineSync({ queryClient });
beforeEach(() => signInAs('ana'));
afterEach(cleanup);

/**
 * Renders the hook inside a provider for the shared client and hands back the result of the first
 * render. The mutateAsync taken from it can be called straight away, because no test here looks at
 * a later render. The cleanup after each test unmounts it.
 */
function mutationOf<Result>(hook: () => Result): Result {
  const wrapper = ({ children }: { children: React.ReactNode }) => (
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  );
  return renderHook(hook, { wrapper }).result.current;
}

/**
 * Lists the calls that change something, in the order they were made, as "POST
 * app_project_members". Lookups are GET requests and drop out, so an empty list means that nothing
 * was written.
 */
const writes = (calls: TableCall[]) =>
  calls.filter(({ method }) => method !== 'GET').map(({ method, table }) => `${method} ${table}`);

const send = (targetUsername: string) =>
  mutationOf(useSendCollaborationInvite).mutateAsync({
    targetUsername,
    type: 'academic_project',
    targetId: 'essay',
    title: 'Essay',
  });

test('an invitation goes to the user whose name was typed, whatever stands around it', async () => {
  const calls = serveTables({
    app_user_cards: () => [{ id: 'ben', username: 'Ben_M' }],
    // The search for a pending duplicate gets an empty list and only the insert gets a row, so the
    // sending can run to its end.
    app_collaboration_invites: ({ method }) => (method === 'POST' ? [{ id: 'new' }] : []),
  });
  await expect(send('@@ben_ m!')).resolves.toMatchObject({ receiverUsername: 'Ben_M' });
  expect(calls[0]?.query.get('username')).toBe('ilike.ben\\_m');
  expect(calls.at(-1)?.body).toMatchObject({ sender_id: 'ana', receiver_id: 'ben' });
});

test.each([
  ['@', {}, 'Ingresa un nombre de usuario válido.'],
  ['zoe', {}, 'No se encontró ningún usuario con el handle @zoe.'],
  [
    'ana',
    { app_user_cards: () => [{ id: 'ana', username: 'ana' }] },
    'No puedes enviarte una invitación a ti mismo.',
  ],
  [
    'ben',
    {
      app_user_cards: () => [{ id: 'ben', username: 'ben' }],
      // This row answers the search for a pending duplicate, so the refusal comes before an insert
      // is tried.
      app_collaboration_invites: () => [{ id: 'first' }],
    },
    'Ya enviaste una invitación pendiente a @ben.',
  ],
  ['ben', { app_user_cards: loseConnection }, 'Failed to fetch'],
])('an invitation to "%s" is refused with the reason', async (name, tables, reason) => {
  const calls = serveTables(tables);
  await expect(send(name)).rejects.toThrow(reason);
  // Whatever the reason, the refusal has to come before the first write.
  expect(writes(calls)).toEqual([]);
});

const answer = (action: 'accept' | 'reject') =>
  mutationOf(useRespondToInvite).mutateAsync({ inviteId: 'one', action });
const invitation = (type: string) => ({
  app_collaboration_invites: () => [{ id: 'one', type, target_id: 'essay' }],
});
const join = 'POST app_project_members';
const close = 'PATCH app_collaboration_invites';

test('only an accepted academic project makes a member', async () => {
  const project = serveTables(invitation('academic_project'));
  await answer('accept');
  // The order matters here: the member is added first and the invitation closed after it.
  expect(writes(project)).toEqual([join, close]);
  const routine = serveTables(invitation('routine'));
  await answer('accept');
  expect(writes(routine)).toEqual([close]);
  const rejected = serveTables(invitation('academic_project'));
  await answer('reject');
  expect(writes(rejected)).toEqual([close]);
});

test('an invitation that was answered elsewhere is not answered again', async () => {
  const calls = serveTables({
    // The fake returns the row unless the query asks for pending ones. The test therefore passes
    // only while the lookup filters by status as well as by id.
    app_collaboration_invites: ({ query }) =>
      query.get('status') === 'eq.pending' ? [] : [{ id: 'one', type: 'routine' }],
  });
  await expect(answer('reject')).rejects.toThrow('Invitación no encontrada.');
  expect(writes(calls)).toEqual([]);
});

test('an invitation stays open when joining fails', async () => {
  const calls = serveTables({
    ...invitation('academic_project'),
    app_project_members: () => refuse(500),
  });
  await expect(answer('accept')).rejects.toThrow('refused');
  // The failed insert was tried, and no PATCH followed it, so the invitation is still pending.
  expect(writes(calls)).toEqual([join]);
});

test('an invitation to a deleted project says so', async () => {
  serveTables({
    ...invitation('academic_project'),
    // The code in the body, not the 409 status, is what the mutation reads to tell a missing
    // project from other failures.
    app_project_members: () =>
      Response.json({ code: '23503', message: 'Key is not present' }, { status: 409 }),
  });
  await expect(answer('accept')).rejects.toThrow('Este trabajo ya no existe.');
});
