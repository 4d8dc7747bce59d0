import type { RealtimeChannel, SupabaseClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTestServices, type TestServices, type TestUser } from '../testing.ts';

let services: TestServices;
let ana: TestUser;
let eva: TestUser;

beforeAll(async () => {
  services = await startTestServices();
  await services.database.asPlatform(async (sql) => {
    await sql(`create table feed_notes (
      id uuid primary key default gen_random_uuid(), user_id uuid, text text, hidden text)`);
    await sql('alter table feed_notes enable row level security');
    await sql('revoke all on feed_notes from anon, authenticated');
    await sql(`grant select (id, user_id, text), insert, update, delete on feed_notes
      to authenticated`);
    await sql('create policy own on feed_notes using (user_id = auth.uid())');
    await sql('alter publication supabase_realtime add table feed_notes');
  });
  [ana, eva] = await Promise.all([services.createUser('ana'), services.createUser('eva')]);
});
afterAll(() => services.stop());

const joined = (channel: RealtimeChannel) =>
  new Promise<void>((resolve, reject) => {
    channel.subscribe((status, error) => {
      if (status === 'SUBSCRIBED') resolve();
      else if (status !== 'CLOSED') reject(error ?? new Error(status));
    });
  });

interface Seen {
  eventType: string;
  new: Record<string, unknown>;
  old: Record<string, unknown>;
}

async function listen(client: SupabaseClient, event: '*' | 'INSERT' = '*', filter?: string) {
  const seen: Seen[] = [];
  const channel = client
    .channel(`notes ${Math.random()}`)
    .on(
      'postgres_changes',
      { event: event as '*', schema: 'public', table: 'feed_notes', filter },
      (change) => seen.push(change as unknown as Seen),
    );
  await joined(channel);
  return seen;
}

test('changes reach whoever may read the row, without hidden columns', async () => {
  const [own, foreign, visitor, inserts] = await Promise.all([
    listen(ana.client),
    listen(eva.client),
    listen(services.createClient()),
    listen(ana.client, 'INSERT', `user_id=eq.${ana.id}`),
  ]);
  const notes = ana.client.from('feed_notes');
  const id = crypto.randomUUID();
  await notes.insert({ id, user_id: ana.id, text: 'one' });
  await notes.update({ text: 'two' }).eq('id', id);
  await vi.waitFor(() => expect(own).toHaveLength(2));
  await notes.delete().eq('id', id);
  await vi.waitFor(() => expect(own).toHaveLength(3));

  const row = { id, user_id: ana.id };
  expect(own).toMatchObject([
    { eventType: 'INSERT', new: { ...row, text: 'one' }, old: {} },
    { eventType: 'UPDATE', new: { ...row, text: 'two' }, old: { id } },
    { eventType: 'DELETE', new: {}, old: { id } },
  ]);
  expect(own[0]?.new).not.toHaveProperty('hidden');
  expect(inserts).toHaveLength(1);
  // A deleted row's key tells nobody anything, and there is no row left to ask for rights.
  await vi.waitFor(() => expect(foreign).toHaveLength(1));
  expect(foreign).toMatchObject([{ eventType: 'DELETE', old: { id } }]);
  expect(visitor).toHaveLength(1);
});

test('presence tells who comes, stays and goes', async () => {
  const watching = services.createClient().channel('room');
  const joins = vi.fn();
  watching.on('presence', { event: 'sync' }, () => {}).on('presence', { event: 'join' }, joins);
  await joined(watching);

  const staff = eva.client.channel('room', { config: { presence: { key: eva.id } } });
  await joined(staff);
  expect(await staff.track({ is_admin: true })).toBe('ok');
  await vi.waitFor(() =>
    expect(watching.presenceState()).toMatchObject({ [eva.id]: [{ is_admin: true }] }),
  );
  expect(joins).toHaveBeenCalledOnce();

  const late = services.createClient().channel('room');
  late.on('presence', { event: 'sync' }, () => {});
  await joined(late);
  await vi.waitFor(() => expect(late.presenceState()).toHaveProperty(eva.id));

  eva.client.realtime.disconnect();
  await vi.waitFor(() => expect(watching.presenceState()).toEqual({}));
});

test('a token that was not signed here opens no channel', async () => {
  const client = services.createClient();
  await client.realtime.setAuth('a.b.c');
  await expect(joined(client.channel('forged'))).rejects.toThrow('not signed here');
});
