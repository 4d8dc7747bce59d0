/*
 * Connects the username rules with the database and gives components hooks to check, change and
 * search usernames. A change passes the rules, the sign-in and the waiting time before anything is
 * written. Checking and searching hide their failures behind a harmless answer, while a refused
 * change reaches the caller as an error.
 */
import { useMutation, useQuery } from '@tanstack/react-query';
import { isDuplicateRow, must, RequestError, refresh } from '../data';
import { db } from '../data/database';
import { foldText, searchPattern } from '../formats';
import { showToast } from '../notices/toast';
import { fetchText } from '../texts';
import { getCurrentUserId, NOBODY } from './session';
import {
  getUsernameChangeCooldown,
  literally,
  sanitizeUsername,
  type UsernameFault,
  validateUsername,
} from './usernameRules';

export * from './usernameRules';

const FRESH_MS = 30_000;
const SHORTEST_SEARCH = 2;

interface UsernameAvailability {
  available: boolean;
  reason: UsernameFault | null;
}

const taken: UsernameAvailability = { available: false, reason: 'user.username.taken' };
const free: UsernameAvailability = { available: true, reason: null };

/** If the server doesn't answer, the name counts as free: saving a taken one fails anyway. */
async function askAvailability(name: string): Promise<UsernameAvailability> {
  const { data, error } = await db.rpc('check_username_availability', { p_username: name });
  // An error or an empty answer from the function leads on to a search of the user cards.
  if (!error && data !== null) return data ? free : taken;

  const others = db.from('app_user_cards').select('id').ilike('username', literally(name));
  const userId = getCurrentUserId();
  // Leaves out the user's own row, or their present name in other capitals would count as taken.
  const { data: rows } = await (userId === NOBODY ? others : others.neq('id', userId));
  // A failed query leaves no rows, which also means free.
  return rows?.length ? taken : free;
}

export function useUsernameAvailability(username: string, enabled = true) {
  // The cleaned name is the cache key, so "ana.perez" and "anaperez" share one answer.
  const name = sanitizeUsername(username);
  return useQuery({
    queryKey: ['username_availability', name],
    queryFn: () => askAvailability(name).catch(() => free),
    enabled: enabled && validateUsername(name).isValid,
    staleTime: FRESH_MS,
    retry: false,
  });
}

interface StoredUsername {
  username: string | null;
  username_last_changed_at: string | null;
}

async function changeUsername(newUsername: string): Promise<StoredUsername> {
  const username = sanitizeUsername(newUsername);
  // Checks the typed text, not the cleaned one: "!!!" is then reported as too short instead of
  // empty.
  const { error } = validateUsername(newUsername);
  if (error) throw new Error(await fetchText(error));
  const id = getCurrentUserId();
  if (id === NOBODY) throw new Error(await fetchText('user.signedOutError'));

  const stored = await must(
    db.from('app_users').select('username, username_last_changed_at').eq('id', id).single(),
  );
  // Has to come before the waiting time, so that saving an unchanged name neither fails nor starts
  // a new wait. Capitals count: "Ana" to "ana" is a change.
  if (stored.username === username) return stored;
  const { canChange, daysRemaining } = getUsernameChangeCooldown(stored.username_last_changed_at);
  if (!canChange) {
    throw new Error(await fetchText('user.username.tooSoon', { n: daysRemaining }));
  }

  const changed = { username, username_last_changed_at: new Date().toISOString() };
  await writeUsername(id, changed);
  // The row is already written, so a failure of this second copy doesn't undo the change.
  await db.auth.updateUser({ data: { username } }).catch(() => {});
  return changed;
}

async function writeUsername(id: string, changed: StoredUsername) {
  const request = db.from('app_users').update(changed).eq('id', id).select('id').single();
  try {
    await must(request);
  } catch (error) {
    // Somebody else can take the name between the check in the form and this write; the database
    // then refuses the duplicate.
    if (isDuplicateRow(error)) {
      throw new Error(await fetchText('user.username.taken'), { cause: error });
    }
    if (!(error instanceof RequestError)) throw error;
    // Only a complaint about the schema cache gets past this line. The caller then goes on to the
    // user metadata as after a successful write.
    if (error.code !== 'PGRST204' && !error.message.includes('schema cache')) throw error;
    console.warn('username column missing in schema cache, saving to auth user metadata fallback');
  }
}

export function useUpdateUsername() {
  return useMutation({
    mutationFn: ({ newUsername }: { newUsername: string }) => changeUsername(newUsername),
    onSuccess: async ({ username }) => {
      refresh(['user_profile']);
      showToast({
        message: await fetchText('user.username.changed', { name: username ?? '' }),
        icon: 'alternate_email',
      });
    },
  });
}

async function searchUsers(text: string) {
  const { data } = await db
    .from('app_user_cards')
    .select('id, full_name, username, avatar_url')
    .or(`username.ilike.%${text}%,full_name.imatch."${searchPattern(text)}"`)
    .limit(5);
  return data ?? [];
}

export function useUserSearch(text: string) {
  // Leaves only unaccented letters, digits and underscores, because the text is put straight into
  // a filter in which commas and dots have a meaning.
  const searched = sanitizeUsername(foldText(text));
  return useQuery({
    queryKey: ['user_search', searched],
    queryFn: () => searchUsers(searched).catch(() => []),
    enabled: searched.length >= SHORTEST_SEARCH,
    placeholderData: searched.length < SHORTEST_SEARCH ? [] : undefined,
    staleTime: FRESH_MS,
  });
}
