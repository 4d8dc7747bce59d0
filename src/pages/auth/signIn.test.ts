// @vitest-environment jsdom
import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import { explainRefusal, identifierFault, signIn } from './signIn';

// A remembered address from one test would otherwise still be there for the last one, which
// expects none.
beforeEach(() => localStorage.clear());

test.each([
  ['  ', 'auth.login.identifierRequired'],
  ['ab', 'auth.login.identifierInvalid'],
  ['a@b', 'auth.login.identifierInvalid'],
  ['a@b.c', undefined],
  ['@mi.usuario', undefined],
])('%j has the fault %s', (typed, fault) => expect(identifierFault(typed)).toBe(fault));

// Only part of the message has to match, in any case. Unknown wording and no message at all share
// the default text.
test.each([
  ['Invalid login credentials', 'auth.login.invalidCredentials'],
  ['Email rate limit exceeded', 'auth.login.tooManyRequests'],
  ['TypeError: Failed to fetch', 'auth.login.networkError'],
  ['Database error', 'auth.login.defaultError'],
  [undefined, 'auth.login.defaultError'],
])('"%s" is explained with %s', (message, text) => expect(explainRefusal(message)).toBe(text));

/** Answers by the end of the address, in place of the service. */
function serve(answers: Record<string, () => Response>) {
  // Filled while requests run, so a test can check afterwards what was asked and in which order.
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    const { pathname, search } = new URL(String(input));
    asked.push(`${pathname}${decodeURIComponent(search)} ${init?.body ?? ''}`);
    const answer = answers[pathname.split('/').at(-1) ?? ''];
    // An end that isn't listed fails the way a browser does without a connection, so `serve({})`
    // stands for being offline.
    if (!answer) throw new TypeError('Failed to fetch');
    return answer();
  });
  return asked;
}

/**
 * The leading space, the sign and the dot must go before the search, while the underscore stays.
 */
const typed = { identifier: ' @mi.usuario_1', password: 'secret', remember: true };

// The first lookup finds nothing, so the table is asked next. The underscore is escaped there
// because it would match any character in a pattern. What is remembered is the text as typed, with
// its space.
test('an unconfirmed account is known by its address, also when a user name was typed', async () => {
  const asked = serve({
    get_email_by_username: () => Response.json(null),
    app_users: () => Response.json([{ email: 'ana@example.com' }]),
    token: () => Response.json({ msg: 'Email Not Confirmed' }, { status: 400 }),
  });
  expect(await signIn(typed)).toEqual({ step: 'unconfirmed', email: 'ana@example.com' });
  expect(asked[0]).toContain('"miusuario_1"');
  expect(asked[1]).toContain('username=ilike.miusuario\\_1');
  expect(localStorage.getItem('rememberedEmail')).toBe(typed.identifier);
});

// Only the token request is answered, so the question about the second factor stays open and must
// not count as a no.
test('without word of a second factor the form leaves the question to the gate', async () => {
  const user = { id: 'ana', email: 'ana@example.com', user_metadata: {} };
  const session = { access_token: 'a', refresh_token: 'b', expires_in: 3600, token_type: 'bearer' };
  serve({ token: () => Response.json({ ...session, user }) });
  expect(await signIn({ ...typed, identifier: user.email })).toEqual({ step: 'gate' });
});

// Two empty answers mean that the name is unknown; a failed request says nothing about it. Neither
// attempt gets as far as remembering the identifier.
test('an unknown user name is not confused with a lost connection', async () => {
  const refused = (text: string) => ({ step: 'refused', text: `auth.login.${text}` });
  serve({
    get_email_by_username: () => Response.json(null),
    app_users: () => Response.json([]),
  });
  expect(await signIn(typed)).toEqual(refused('usernameNotFound'));
  serve({});
  expect(await signIn(typed)).toEqual(refused('networkError'));
  expect(localStorage.getItem('rememberedEmail')).toBeNull();
});
