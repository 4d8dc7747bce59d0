/*
 * Tests the second factor in the database: one-time codes, the sessions that owe one, trusted
 * devices and the locks after wrong codes. Codes are computed here independently of the database
 * and then sent through its functions from chosen sessions and addresses. Because a used code
 * can't be used again, the tests choose steps of 30 seconds relative to now and spend them in
 * rising order. A new user's first session has the user's own id, and further ones come from
 * signIn.
 */
import { createHmac } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openTestDatabase, type TestDatabase } from './database';

let database: TestDatabase;
beforeAll(async () => {
  database = await openTestDatabase();
});
afterAll(() => database.close());

// The standard's own secret, "12345678901234567890".
const secret = 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ';

// The code depends on the number of whole 30-second steps: second 59 lies in step 1. The last row
// has seconds that no longer fit in 32 bits, and codes with leading zeros must keep them.
test.each([
  [59, '287082'],
  [1111111109, '081804'],
  [1234567890, '005924'],
  [20000000000, '353130'],
])('the code at second %i is %s', async (seconds, code) => {
  // The secret is passed in lower case, in groups of four with blanks between them and with
  // padding at the end, so decoding has to cope with all three.
  expect(
    await database.sql('select private.totp_code(private.decode_base32($1), $2) as code', [
      `${secret.toLowerCase().replace(/(.{4})/g, '$1 ')}==`,
      Math.floor(seconds / 30),
    ]),
  ).toEqual([{ code }]);
});

/** The code some steps of 30 seconds from now, by the database's clock. */
async function codeIn(steps: number): Promise<string> {
  // Taking the step from the database keeps a difference between its clock and that of the test
  // process from shifting the codes.
  const [now] = await database.sql<{ step: number }>(
    'select floor(extract(epoch from now()) / 30)::int as step',
  );
  // The counter is signed as eight bytes, highest first; another width or byte order would give
  // entirely different codes.
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt((now?.step ?? 0) + steps));
  const digest = createHmac('sha1', '12345678901234567890').update(counter).digest();
  // The low four bits of the last byte choose where to read, from 0 to 15. Four bytes from there
  // end at index 18 at the latest, within the 20 bytes of the digest. The mask drops the top bit,
  // so the number can't depend on signedness.
  const number = digest.readUInt32BE((digest[19] ?? 0) & 15) & 0x7fffffff;
  // Six digits are kept, and a remainder such as 5924 has to become 005924.
  return String(number % 1_000_000).padStart(6, '0');
}

/**
 * Gives an account whose factor was enabled in its first session, and a second session, the phone,
 * which still owes its code.
 */
async function newHolder() {
  const user = await database.newUser();
  const laptop = database.as(user);
  // Enabling spends the code of the previous step, which leaves the current one and the next for
  // the tests. Using step 0 here would make their first code a repeated one.
  await laptop('select enable_totp($1, $2)', [secret, await codeIn(-1)]);
  const phone = database.as(user, await database.signIn(user));
  const verify = async (code: string) => {
    const [row] = await phone('select verify_totp_challenge($1, $2) as answer', [user, code]);
    return row?.answer;
  };
  return { user, phone, verify };
}
const isVerified = 'select totp_session_verified() as verified';

test('each session needs a code, no code counts twice, and the secret stays unread', async () => {
  const { user, phone, verify } = await newHolder();
  expect(await phone('select user_id from app_user_totp')).toEqual([{ user_id: user }]);
  // The row can be read but not this column; 42501 is the code for a missing privilege.
  await expect(phone('select secret from app_user_totp')).rejects.toMatchObject({ code: '42501' });
  // A session that owes its code can neither replace the factor nor trust its device, even if it
  // knows the secret and a current code.
  await expect(
    phone('select enable_totp($1, $2)', [secret, await codeIn(0)]),
  ).rejects.toMatchObject({ code: 'PT401' });
  await expect(phone('select trust_device()')).rejects.toMatchObject({ code: 'PT401' });

  // This step was spent when the factor was enabled. The next attempt, three steps ahead, is
  // refused as too early, and neither may leave the session verified.
  expect(await verify(await codeIn(-1))).toMatchObject({ valid: false });
  expect(await verify(await codeIn(3))).toMatchObject({ valid: false });
  expect(await phone(isVerified)).toEqual([{ verified: false }]);
  // One step ahead is still accepted, which allows for a clock that runs fast.
  const code = await codeIn(1);
  // Typed with a blank in the middle and one at the end, as in '123 456 '.
  expect(await verify(`${code.slice(0, 3)} ${code.slice(3)} `)).toMatchObject({ valid: true });
  expect(await phone(isVerified)).toEqual([{ verified: true }]);
  expect(await verify(code)).toMatchObject({ valid: false });
  // The same call gave PT401 before the code was entered. Now it gets past that gate and fails
  // because a factor already exists.
  await expect(phone('select enable_totp($1, $2)', [secret, code])).rejects.toMatchObject({
    code: '23505',
  });
  // An account can't send codes for another one, so a stranger can't use up its attempts through
  // this function.
  await expect(
    database.as(await database.newUser())('select verify_totp_challenge($1, $2)', [user, code]),
  ).rejects.toMatchObject({ code: '42501' });
});

/**
 * Whole seconds, as the timestamps of the sign-in methods are. They are computed once, when the
 * file loads.
 */
const minutesAgo = (minutes: number) => Math.floor(Date.now() / 1000) - minutes * 60;

// Enabling a factor needs a recent sign-in: nine minutes pass and eleven don't. A token refresh or
// a code entered just now doesn't make an old sign-in recent, and an entry without a time is
// treated like an old one.
test.each([
  { opened: 'with the password', amr: [{ method: 'password', timestamp: minutesAgo(9) }] },
  { opened: 'by a mailed link', amr: [{ method: 'otp', timestamp: minutesAgo(9) }] },
  {
    opened: 'long ago',
    amr: [{ method: 'password', timestamp: minutesAgo(11) }],
    refusal: '28000',
  },
  {
    opened: 'long ago, and renewed since',
    amr: [
      { method: 'token_refresh', timestamp: minutesAgo(0) },
      { method: 'totp', timestamp: minutesAgo(0) },
      { method: 'password', timestamp: minutesAgo(11) },
    ],
    refusal: '28000',
  },
  { opened: 'before tokens told when', amr: ['password'], refusal: '28000' },
])('a session that was opened $opened', async ({ amr, refusal }) => {
  const user = await database.newUser();
  // Left without await, since the row decides below whether the call should fail or succeed.
  const enabling = database.as(
    user,
    user,
    amr,
  )('select enable_totp($1, $2)', [secret, await codeIn(0)]);
  if (refusal) await expect(enabling).rejects.toMatchObject({ code: refusal });
  else await enabling;
  // A select without columns still returns one empty row for each match, so the length tells
  // whether a factor was stored. A refusal must leave none behind.
  const factors = await database.sql('select from app_user_totp where user_id = $1', [user]);
  expect(factors).toHaveLength(refusal ? 0 : 1);
});

test('a new factor is not passed by whoever had passed the one before', async () => {
  const { user, phone, verify } = await newHolder();
  await verify(await codeIn(0));
  const [device] = await phone('select trust_device() as token');
  await database.sql('delete from app_user_totp where user_id = $1', [user]);
  // The first session enables the same secret again with the code the phone has just used. That
  // works because the deleted factor took its record of used codes with it.
  await database.as(user)('select enable_totp($1, $2)', [secret, await codeIn(0)]);
  // The secret is unchanged, so nothing but the replaced factor can have ended the phone's
  // verification and its device token.
  expect(await phone(isVerified)).toEqual([{ verified: false }]);
  expect(await phone('select is_device_trusted($1) as trusted', [device?.token])).toEqual([
    { trusted: false },
  ]);
});

test('endless secrets and codes are refused without being read', async () => {
  const user = database.as(await database.newUser());
  const enable = 'select enable_totp($1, $2)';
  const code = await codeIn(0);
  // The secret has 320,000 characters here. Below, the code is right but is followed by 100
  // blanks; refusing it shows that the length is judged before blanks are removed.
  await expect(user(enable, [secret.repeat(10_000), code])).rejects.toMatchObject({
    code: '22023',
  });
  await expect(user(enable, [secret, code + ' '.repeat(100)])).rejects.toMatchObject({
    code: '22023',
  });
});

test('a trusted device is known by its token, to its own account, until all are revoked', async () => {
  const { user, phone, verify } = await newHolder();
  await verify(await codeIn(0));
  const [device] = await phone(`select trust_device('Phone', 30) as token`);
  const isTrusted = 'select is_device_trusted($1) as trusted';
  expect(await phone(isTrusted, [device?.token])).toEqual([{ trusted: true }]);
  const later = database.as(user, await database.signIn(user));
  // A wrong token must have no effect on the session. The answers of these two calls aren't read;
  // what counts is the state that they leave.
  await later(isTrusted, ['guessed']);
  expect(await later(isVerified)).toEqual([{ verified: false }]);
  // Asking with the right token does more than answer: it verifies the session that asks, without
  // a code.
  await later(isTrusted, [device?.token]);
  expect(await later(isVerified)).toEqual([{ verified: true }]);
  await later('select lock_my_session()');
  expect(await later(isVerified)).toEqual([{ verified: false }]);
  // The token is still valid for its owner at this point, so the refusal can be due to nothing but
  // the other account.
  const stranger = database.as(await database.newUser());
  expect(await stranger(isTrusted, [device?.token])).toEqual([{ trusted: false }]);
  await phone('select revoke_all_trusted_devices()');
  expect(await phone(isTrusted, [device?.token])).toEqual([{ trusted: false }]);
});

/** Sends codes of an account from given addresses. */
function senderOf(user: string) {
  // The call is inserted as text and refers to the code as $1. The address goes into a setting
  // that lasts for this transaction, and it stands in the from clause so that it is set before the
  // call reads it.
  const send = async (address: string, session: string, call: string, code: string) => {
    const [row] = await database.as(user, session)(
      // The status goes to the table interface; an exception would undo the count.
      `select ${call} as answer, current_setting('response.status', true) as status
       from set_config('request.headers', $2, true)`,
      [code, JSON.stringify({ 'x-real-ip': address })],
    );
    return row;
  };
  // Switching off is sent from the user's first session, while verify opens a new session for
  // every code and records the address there. A count kept per session would therefore never reach
  // its limit.
  return {
    switchOff: (address: string, code: string) => send(address, user, 'disable_totp($1)', code),
    verify: async (address: string, code: string) => {
      const session = await database.signIn(user);
      await database.sql('update auth.sessions set ip = $2 where id = $1', [session, address]);
      return send(address, session, 'verify_totp_challenge(auth.uid(), $1)', code);
    },
  };
}

test('five wrong codes lock their own network, those for switching it off included', async () => {
  const { user } = await newHolder();
  const { switchOff, verify } = senderOf(user);
  // These three and the two wrong codes in the table below make up the five, so both functions
  // have to share one count.
  for (const remaining of [4, 3, 2]) {
    const answer = { remaining, locked: false };
    expect(await switchOff('2001:db8:0:1::1', 'x')).toMatchObject({ answer, status: '400' });
  }
  // Two different steps, because the first code is spent by the successful attempt below and the
  // last call needs one that is still unused.
  const [code, later] = [await codeIn(0), await codeIn(1)];
  // The first three addresses differ in their fourth group but share the three before it, and
  // count as one network: there the right code is refused after five wrong ones. The other network
  // has its own count, and a success resets it: remaining goes from 4 to 5 and then back to 4.
  for (const [network, typed, answer] of [
    ['2001:db8:0:2::1', 'x', { valid: false, locked: false, remaining: 1 }],
    ['2001:db8:0:3::1', 'x', { valid: false, locked: true, remaining: 0 }],
    ['2001:db8:0:1::1', code, { valid: false, locked: true, remaining: 0 }],
    ['192.0.2.1', 'x', { valid: false, locked: false, remaining: 4 }],
    ['192.0.2.1', code, { valid: true, locked: false, remaining: 5 }],
    ['192.0.2.1', 'x', { valid: false, locked: false, remaining: 4 }],
  ] as const) {
    expect(await verify(network, typed)).toMatchObject({ answer });
  }

  // Moves the counts back by 15 minutes instead of waiting, after which the locked network may try
  // again.
  await database.sql(`update private.request_counts set since = since - interval '15 minutes'`);
  // The answer is null on success; that the factor is really gone is checked next.
  expect(await switchOff('2001:db8:0:1::1', later)).toMatchObject({ answer: null });
  expect(await database.sql('select from app_user_totp where user_id = $1', [user])).toEqual([]);
});

test('a hundred codes a day from changing networks lock all but those of verified sessions', async () => {
  const { user } = await newHolder();
  const { verify } = senderOf(user);
  // The first session enabled the factor and so is verified. Its address makes this network one
  // from which codes are still accepted once the account is locked.
  await database.sql('update auth.sessions set ip = $2 where id = $1', [user, '2001:db8:0:1::1']);
  // The sixth code of each network isn't judged, and so doesn't count.
  for (let sent = 0; sent < 19 * 6; sent++) await verify(`192.0.2.${sent % 19}`, 'x');
  // The loop leaves 19 times 5, or 95 counted codes. Five more from new networks reach 100, so
  // remaining falls from 4 to 0 although none of these networks sent more than one. A right code
  // from a sixth is then refused, while the verified session's network keeps its own five
  // attempts, and its success doesn't unlock the others.
  for (const [address, code, answer] of [
    ['198.51.100.1', 'x', { valid: false, locked: false, remaining: 4 }],
    ['198.51.100.2', 'x', { valid: false, locked: false, remaining: 3 }],
    ['198.51.100.3', 'x', { valid: false, locked: false, remaining: 2 }],
    ['198.51.100.4', 'x', { valid: false, locked: false, remaining: 1 }],
    ['198.51.100.5', 'x', { valid: false, locked: true, remaining: 0 }],
    ['198.51.100.6', await codeIn(0), { valid: false, locked: true, remaining: 0 }],
    ['2001:db8:0:2::1', 'x', { valid: false, locked: false, remaining: 4 }],
    ['2001:db8:0:2::1', await codeIn(0), { valid: true, locked: false }],
    ['198.51.100.7', await codeIn(1), { valid: false, locked: true }],
  ] as const) {
    expect(await verify(address, code)).toMatchObject({ answer });
  }

  // A new factor starts with a clean count: the address refused last in the table now gets
  // through. Step 0 is spent on enabling, so the next step is sent.
  await database.sql('delete from app_user_totp where user_id = $1', [user]);
  await database.as(user)('select enable_totp($1, $2)', [secret, await codeIn(0)]);
  const answer = { valid: true, locked: false };
  expect(await verify('198.51.100.7', await codeIn(1))).toMatchObject({ answer });
});
