/*
 * Reads the signed-in user's pending collaboration invitations, sends new ones and records the
 * answers to them. Both mutations check the session and look up what they need before they write,
 * and turn expected failures into a Refused error whose message is already in the reader's
 * language. Unexpected errors pass through unchanged. After a success they refresh the pending
 * list, and an answer also refreshes the lists that an accepted invitation may change.
 */
import { useMutation } from '@tanstack/react-query';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';
import { literally, sanitizeUsername } from '@/core/auth/usernameRules';
import {
  defineQuery,
  isDuplicateRow,
  must,
  queryClient,
  RequestError,
  refresh,
  useUserQuery,
} from '@/core/data';
import { db } from '@/core/data/database';
import { showToast } from '@/core/notices/toast';
import { isNetworkError } from '@/core/offline';
import { fetchText, type TextKey } from '@/core/texts';

/** Any other type than an academic project stands for a workout routine. */
type InviteType = 'academic_project' | (string & {});

/**
 * Names the query and is also the key under which its cached list is read and refreshed, so all of
 * these must use the same constant.
 */
const PENDING = 'pending_collaboration_invites';
const FRESH_MS = 15_000;
/**
 * PostgreSQL's code for a row that refers to a missing one; here it means that the project of the
 * invitation was deleted.
 */
const FOREIGN_KEY_VIOLATION = '23503';
/** The database allows so many invitations an hour. */
const RAISED_EXCEPTION = 'P0001';

/**
 * The embedded sender is joined through the sender_id column and comes back under the name
 * "sender". CollaborationInvite is derived from this result, so a change to the selected columns
 * also changes that type.
 */
const readPending = (userId: string) =>
  must(
    db
      .from('app_collaboration_invites')
      .select('*, sender:app_users!sender_id(id, full_name, username, avatar_url)')
      .eq('receiver_id', userId)
      .eq('status', 'pending')
      .order('created_at', { ascending: false }),
  );

export type CollaborationInvite = Awaited<ReturnType<typeof readPending>>[number];

/**
 * A failed read resolves instead of rejecting: with the cached list if there is one, otherwise
 * with an empty list. Users of the query therefore can't tell a failed first read from having no
 * invitations.
 */
const pendingQuery = defineQuery(
  PENDING,
  (userId) =>
    readPending(userId).catch(
      () => queryClient.getQueryData<CollaborationInvite[]>([PENDING]) ?? [],
    ),
  { dependsOn: ['app_collaboration_invites'] },
);

/** Invitations that wait for the signed-in user's answer. A failed read keeps those known before. */
export const usePendingInvites = () => useUserQuery(pendingQuery(), { staleTime: FRESH_MS });

/**
 * Limits the reasons to text keys that exist, so a misspelt key fails at compile time.
 */
type Refusal = Extract<TextKey, `collaboration.errors.${string}` | 'user.signedOutError'>;

/** An error in the reader's words. */
export class Refused extends Error {}

/**
 * Returns the error instead of throwing it. Callers write "throw await refusal(...)", which lets
 * TypeScript see that the code after it is not reached and narrow the values checked before.
 */
async function refusal(reason: Refusal, name = ''): Promise<Refused> {
  return new Refused(await fetchText(reason, { name }));
}

async function signedInUser(): Promise<string> {
  const userId = getCurrentUserId();
  if (userId === NOBODY) throw await refusal('user.signedOutError');
  return userId;
}

/** A lost connection must not read as "there is no such thing". */
const find = <Row>(reading: Promise<Row | null>): Promise<Row | null> =>
  reading.catch((error) => {
    if (isNetworkError(error)) throw error;
    // Any other failure counts as "not found", so the callers answer it with their own refusal,
    // such as unknownUser or gone.
    return null;
  });

interface NewInvite {
  /** As typed, with or without an @. */
  targetUsername: string;
  type: InviteType;
  targetId: string;
  title: string;
}

/**
 * The checks run from cheap to costly: the name, the session, the receiver, a pending duplicate. A
 * name with nothing usable in it, such as "@", is refused without a request.
 */
async function sendInvite({ targetUsername, type, targetId, title }: NewInvite) {
  const name = sanitizeUsername(targetUsername);
  if (!name) throw await refusal('collaboration.errors.badName');
  const sender = await signedInUser();

  const receiver = await find(
    must(
      db
        .from('app_user_cards')
        .select('id, username')
        .ilike('username', literally(name))
        .maybeSingle(),
    ),
  );
  if (!receiver?.id) throw await refusal('collaboration.errors.unknownUser', name);
  if (receiver.id === sender) throw await refusal('collaboration.errors.yourself');

  // The search for a duplicate and the insert share these columns, so both speak of the same
  // invitation: one sender, one receiver, one type and one target.
  const invitation = { sender_id: sender, receiver_id: receiver.id, type, target_id: targetId };
  // Not wrapped in find: if this search fails, the error ends the sending instead of passing for
  // "no duplicate".
  const pending = await must(
    db
      .from('app_collaboration_invites')
      .select('id')
      .match({ ...invitation, status: 'pending' })
      .limit(1),
  );
  if (pending.length > 0) throw await refusal('collaboration.errors.alreadySent', name);

  const invite = await must(
    db
      .from('app_collaboration_invites')
      .insert({ ...invitation, title, status: 'pending' })
      .select()
      .single(),
  ).catch(async (error) => {
    // Another device was faster.
    if (isDuplicateRow(error)) throw await refusal('collaboration.errors.alreadySent', name);
    // The code alone decides: any exception raised with it by the database during this insert is
    // reported as too many invitations.
    const isOverLimit = error instanceof RequestError && error.code === RAISED_EXCEPTION;
    throw isOverLimit ? await refusal('collaboration.errors.tooMany') : error;
  });
  // The stored spelling is preferred to the typed one: "ben_m" is confirmed as "Ben_M".
  return { invite, receiverUsername: receiver.username ?? name };
}

/** Its errors carry the words for the dialog in which the invitation was written. */
export function useSendCollaborationInvite() {
  return useMutation({
    mutationFn: sendInvite,
    onSuccess: async ({ receiverUsername }) => {
      refresh([PENDING]);
      const message = await fetchText('collaboration.sent', { name: receiverUsername });
      showToast({ message, icon: 'person_add' });
    },
  });
}

interface Answer {
  inviteId: string;
  action: 'accept' | 'reject';
}

async function answerInvite({ inviteId, action }: Answer) {
  const receiver = await signedInUser();
  // One that was answered on another device is over, whatever this one's list still shows.
  const invite = await find(
    must(
      db
        .from('app_collaboration_invites')
        .select('*')
        .match({ id: inviteId, status: 'pending' })
        .maybeSingle(),
    ),
  );
  // Null covers an invitation that was answered already, one that does not exist and a lookup that
  // failed for a reason other than the network.
  if (!invite) throw await refusal('collaboration.errors.gone');

  // The membership comes first: an invitation answered without it could never be accepted again.
  if (action === 'accept' && invite.type === 'academic_project') {
    await must(
      db
        .from('app_project_members')
        .insert({ project_id: invite.target_id, user_id: receiver, role: 'member' }),
    ).catch(async (error) => {
      // Throwing here also skips the update below, so the invitation stays pending although its
      // project is gone.
      if (error instanceof RequestError && error.code === FOREIGN_KEY_VIOLATION) {
        throw await refusal('collaboration.errors.projectGone');
      }
      // A duplicate means that the user is a member already, for instance because an earlier
      // attempt added the membership but failed to close the invitation. Going on to the update
      // lets such an attempt be completed.
      if (!isDuplicateRow(error)) throw error;
    });
  }
  await must(
    db
      .from('app_collaboration_invites')
      .update({
        status: action === 'accept' ? 'accepted' : 'rejected',
        updated_at: new Date().toISOString(),
      })
      .eq('id', inviteId),
  );
  return { action, invite };
}

const answered = {
  accept: { text: 'collaboration.accepted', icon: 'check_circle' },
  reject: { text: 'collaboration.rejected', icon: 'cancel' },
} as const;

export function useRespondToInvite() {
  return useMutation({
    mutationFn: answerInvite,
    // One that is gone leaves the list.
    onError: () => refresh([PENDING]),
    onSuccess: async ({ action }) => {
      // The answer does not say which list has changed, so both projects and routines are
      // refreshed along with the pending invitations, after a rejection too.
      refresh([PENDING, 'academic_projects', 'fitness_routines']);
      const { text, icon } = answered[action];
      showToast({ message: await fetchText(text), icon });
    },
  });
}
