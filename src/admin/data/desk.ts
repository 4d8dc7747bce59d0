import { useEffect } from 'react';
import { getCurrentUserId } from '@/core/auth/session';
import { allRows, must, queryClient } from '@/core/data';
import { db } from '@/core/data/database';
import type { Row } from '@/core/data/database.types';
import { openFeed } from '@/core/data/feeds';
import { acquirePresenceChannel, releasePresenceChannel } from '@/core/data/presence';
import { api } from '@/core/data/rest';
import { translate } from '@/core/texts';
import {
  addToThread,
  changeQuietly,
  deadline,
  publicName,
  readAgain,
  rereadThread,
  type StaffPresencePayload,
  SYSTEM_PREFIX,
} from '@/modules/support';
import { addressOf, type InboxRow, nameOf } from '../rules/inbox';
import { consoleQuery, logAudit, useConsoleQuery } from './requests';

const chats = () => db.from('support_chats');

const inboxQuery = consoleQuery('inbox', async () => {
  const rows = await allRows(
    chats()
      .select(
        'id, subject, status, claimed_by, unread_admin_count, type, contact_email, contact_name, category, description, language, updated_at, users:user_id(email, full_name)',
      )
      // In an order that activity doesn't change: a read of several pages starts over when rows move.
      .order('created_at'),
  );
  return newestFirst(rows as unknown as InboxRow[]);
});

const newestFirst = (rows: InboxRow[]) =>
  rows
    .map((row) => ({ row, time: Date.parse(row.updated_at) }))
    .sort((a, b) => b.time - a.time)
    .map(({ row }) => row);

/** Changes one row in place, instead of reading thousands again for every line that anybody writes. */
function showChange(changed: Partial<InboxRow>) {
  const { queryKey } = inboxQuery;
  const rows = queryClient.getQueryData(queryKey);
  const isKnown = rows?.some(({ id }) => id === changed.id);
  if (rows && isKnown) {
    const patched = rows.map((row) => (row.id === changed.id ? { ...row, ...changed } : row));
    queryClient.setQueryData(queryKey, newestFirst(patched));
  }
  // A read that is under way may be older than the change.
  if (!isKnown || queryClient.isFetching({ queryKey })) void readAgain(queryKey);
}

/** Every conversation, kept live. */
export function useInbox() {
  useEffect(
    () =>
      openFeed(
        'admin_support',
        { table: 'support_chats' },
        (change) => showChange(change.new as Partial<InboxRow>),
        () => void readAgain(inboxQuery.queryKey),
      ),
    [],
  );
  // Structural sharing compares rows by position, which is wasted on a list whose rows keep moving up.
  return useConsoleQuery({ ...inboxQuery, structuralSharing: false });
}

/** Keeps the open conversation's lines live, and counts them as read. */
export function useOpenConversation({ id, unread_admin_count }: InboxRow) {
  useEffect(
    () =>
      openFeed(
        'admin_support_thread',
        { table: 'support_messages', event: 'INSERT', filter: `chat_id=eq.${id}` },
        (change) => addToThread(id, change.new as Row<'support_messages'>),
        () => void rereadThread(id),
      ),
    [id],
  );
  useEffect(() => {
    if (unread_admin_count === 0) return;
    showChange({ id, unread_admin_count: 0 });
    changeQuietly(id, { unread_admin_count: 0 });
  }, [id, unread_admin_count]);
}

/** Never throws: what it tells of has been done already. */
async function postSystemLine(chat_id: string, text: string) {
  const line = { chat_id, sender_id: getCurrentUserId(), message: SYSTEM_PREFIX + text };
  const insert = db.from('support_messages').insert(line).select();
  const { data } = await insert.abortSignal(deadline()).single();
  if (data) addToThread(chat_id, data);
}

async function staffName() {
  const [{ data: auth }, { data: account }] = await Promise.all([
    db.auth.getSession(),
    db
      .from('app_users')
      .select('full_name')
      .eq('id', getCurrentUserId())
      .abortSignal(deadline())
      .maybeSingle(),
  ]);
  const { full_name, name } = auth.session?.user.user_metadata ?? {};
  return publicName(full_name, name, account?.full_name) ?? translate('admin.support.advisor');
}

/**
 * Whether a conditional update of a conversation took effect. When its answer is lost the row tells:
 * the feed would show the change and take away the button that could post the missing notice.
 */
async function changeChat(id: string, changes: { claimed_by: string } | { status: 'closed' }) {
  const update = chats().update(changes).eq('id', id).eq('status', 'open');
  if ('claimed_by' in changes) update.is('claimed_by', null);
  const rows = await must(update.select('id').abortSignal(deadline())).catch(async (error) => {
    const stored = chats().select('id').eq('id', id).match(changes);
    const { data } = await stored.retry(false).abortSignal(AbortSignal.timeout(5000));
    if (!data?.length) throw error;
    return data;
  });
  if (rows.length === 0) await readAgain(inboxQuery.queryKey);
  return rows.length > 0;
}

/** False when a colleague was faster, or the conversation has been closed. */
export async function claimConversation({ id, subject }: Pick<InboxRow, 'id' | 'subject'>) {
  const claimed_by = getCurrentUserId();
  if (!(await changeChat(id, { claimed_by }))) return false;
  await logAudit('claim_chat', { target: id, details: { subject } });
  await postSystemLine(id, `${translate('admin.support.attendedBy')} ${await staffName()}`);
  showChange({ id, claimed_by });
  return true;
}

export async function closeConversation({ id, type }: Pick<InboxRow, 'id' | 'type'>) {
  if (!(await changeChat(id, { status: 'closed' }))) return false;
  showChange({ id, status: 'closed' });
  await postSystemLine(id, translate('admin.support.sysMsgClosed'));
  await logAudit('close_chat', { target: id, details: { type } });
  return true;
}

export const mailReply = (ticket: InboxRow, message: string) =>
  api.post('/tickets/reply', {
    toEmail: addressOf(ticket),
    subject: ticket.subject,
    message,
    ticketId: ticket.id,
    userName: nameOf(ticket) || ticket.users?.email || '',
    language: ticket.language || 'es',
  });

/** Tells the users' pages that somebody of the staff is there. */
export function useOnDuty(isOnDuty: boolean) {
  useEffect(() => {
    if (!isOnDuty) return undefined;
    const room = acquirePresenceChannel();
    const presence: StaffPresencePayload = {
      is_admin: true,
      admin_id: getCurrentUserId(),
      online_at: new Date().toISOString(),
    };
    let isTracking = false;
    // On every sync, because the room forgets whoever has lost the connection.
    const announce = () => {
      const isListed = Object.values(room.presenceState<StaffPresencePayload>())
        .flat()
        .some(({ online_at }) => online_at === presence.online_at);
      if (isListed || isTracking || room.state !== 'joined') return;
      isTracking = true;
      void room.track(presence).finally(() => {
        isTracking = false;
      });
    };
    room.on('presence', { event: 'sync' }, announce);
    return () => releasePresenceChannel(announce);
  }, [isOnDuty]);
}
