import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createUser, database, mount, signIn, userPerTest } from '@/core/testing/services';
import { grantRole } from '../../../services/roles.ts';

/**
 * Loaded dynamically so that the static imports above have finished evaluating before the admin
 * code runs for the first time.
 */
const { waitFor } = await import('@testing-library/react');
const { isMissingRow } = await import('@/core/data');
const { loadTexts } = await import('@/core/texts');
const { createAnnouncement, editAnnouncement, useAnnouncements } = await import(
  '../data/announcements'
);
const { publishChangelog } = await import('../data/changelog');
const { claimConversation, closeConversation } = await import('../data/desk');
const { useOwnerMetrics } = await import('../data/reports');
const { adminFetch } = await import('../data/requests');
const { publishLegalDocs, saveDynamicLinks } = await import('../data/settings');
const { machineTranslate } = await import('../data/translation');
const { saveUser, sendPasswordReset, useUsers } = await import('../data/users');
const { toColumns, toForm } = await import('../rules/announcements');
const { NO_LINKS } = await import('../rules/settings');

const { user } = userPerTest();
const sql = (text: string, values?: unknown[]) =>
  // biome-ignore lint/suspicious/noExplicitAny: rows of any table
  database.asPlatform((run) => run<any>(text, values));

type Answer = (url: URL, send: () => Promise<Response>) => Response | Promise<Response>;
/** Stand-ins for the requests whose path ends in the key. */
let answers: Record<string, Answer>;
/**
 * A function rather than one shared Response, because a body can be read only once.
 */
const refuse = () => Response.json({ message: 'No' }, { status: 400 });

function loseNextAnswer(path: string) {
  answers[path] = async (_url, send) => {
    delete answers[path];
    await send();
    throw new TypeError('Failed to fetch');
  };
}

beforeEach(async () => {
  await grantRole(database, user.email, 'owner');
  // Later tests compare the full contents of these tables, so rows left over would break them.
  // `cascade` also empties the tables that refer to them.
  await sql('truncate app_announcements, app_changelogs, app_system_settings cascade');
  answers = {
    // Like the real service, it refuses long addresses and drops the space around a text.
    'translate_a/single': (url) =>
      url.search.length > 2000
        ? refuse()
        : Response.json([[[url.searchParams.get('q')?.trim().toUpperCase()]]]),
  };
  // Taken before the stub goes in, so that `send` reaches the real fetch and not the stub itself.
  const { fetch: send } = globalThis;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    // Works for an absolute address given as a string or URL. A relative path makes the URL
    // constructor throw.
    const url = new URL(String(request[0]));
    // Looked up at each request, so entries added or deleted during a test count at once. The
    // first matching key wins, and the query is not part of the match.
    const answer = Object.entries(answers).find(([end]) => url.pathname.endsWith(end))?.[1];
    return answer ? answer(url, () => send(...request)) : send(...request);
  });
});
afterEach(() => vi.unstubAllGlobals());

test.each([
  ['paragraphs', '## Título\n\nUna cláusula más, por $& y $1.\n- punto\n\n'.repeat(200)],
  ['one endless word', 'ñ😀'.repeat(900)],
])('a long text of %s is translated in pieces and keeps its shape', async (_name, text) => {
  expect(await machineTranslate(text, 'en')).toEqual({
    text: text.toUpperCase(),
    isTranslated: true,
  });
});

test('a page in place of the API’s answer is no success', async () => {
  // The status is 200 here, so only the content type or the body can reveal the failure.
  answers['pin/change'] = () =>
    new Response('<html>', { headers: { 'content-type': 'text/html' } });
  expect(await adminFetch('/api/admin/pin/change')).toMatchObject({ ok: false, data: null });
});

test('legal documents name what is untranslated, and never overwrite a newer version', async () => {
  const docs = { version: 1, terms: 'reglas', privacy: 'datos', cookies: '' };
  // Only the text containing 'datos' is refused, so one document fails while another gets its
  // translation.
  answers['translate_a/single'] = (url) =>
    url.search.includes('datos') ? refuse() : Response.json([[['rules']]]);
  expect(await publishLegalDocs(docs)).toEqual({
    isPublished: true,
    version: 2,
    untranslated: ['privacy'],
  });
  // Still carries version 1 although 2 is stored by now. The differing terms make it a conflict,
  // and the stored version comes back.
  expect(await publishLegalDocs({ ...docs, terms: 'viejas' })).toMatchObject({
    isPublished: false,
    version: 2,
  });
  const [{ value }] = await sql("select value from app_system_settings where key = 'legal_docs'");
  // The refused text is stored in Spanish under its English key, so that English readers still get
  // the document.
  expect(JSON.parse(value)).toMatchObject({
    version: 2,
    terms_es: 'reglas',
    terms_en: 'rules',
    privacy_en: 'datos',
  });
});

test('a stored version 0 counts as 1, so that the next one can be published', async () => {
  // The sent version is 1 and the stored one 0. Read as 1, the two agree and the new version is 2.
  await sql(`insert into app_system_settings (key, value) values ('legal_docs', '{"version": 0}')`);
  const docs = { version: 1, terms: 'reglas', privacy: 'datos', cookies: '' };
  expect(await publishLegalDocs(docs)).toMatchObject({ isPublished: true, version: 2 });
});

test('legal documents sent again are one version, and unchanged ones keep their English', async () => {
  const docs = { version: 1, terms: 'reglas', privacy: 'datos', cookies: '' };
  loseNextAnswer('publish_legal_documents');
  await expect(publishLegalDocs(docs)).rejects.toThrow();
  // The first attempt did store version 2. The same texts sent again from version 1 count as that
  // publication, neither a conflict nor a version 3.
  expect(await publishLegalDocs(docs)).toMatchObject({ isPublished: true, version: 2 });

  // With translation down altogether, 'DATOS' can only come from the version before. The changed
  // terms fall back to Spanish and are the one text reported.
  answers['translate_a/single'] = refuse;
  expect(await publishLegalDocs({ ...docs, version: 2, terms: 'otras' })).toMatchObject({
    untranslated: ['terms'],
  });
  const [{ value }] = await sql("select value from app_system_settings where key = 'legal_docs'");
  expect(JSON.parse(value)).toMatchObject({ version: 3, terms_en: 'otras', privacy_en: 'DATOS' });
});

test('saving one link keeps the others as they are stored now', async () => {
  await saveDynamicLinks({ windows: 'w' }, NO_LINKS);
  // The second argument is what the editor last saw. It knows nothing of 'w', yet the stored link
  // survives because only the changed link is written over.
  await saveDynamicLinks({ mac: 'm' }, NO_LINKS);
  expect(await sql('select value from app_system_settings')).toEqual([
    { value: '{"contact":"","android":"","windows":"w","mac":"m","linux":"","pc":"w"}' },
  ]);
  // Here the link being changed is itself out of date: the editor saw none, but 'm' is stored. The
  // save is refused and the error shows the present value.
  await expect(saveDynamicLinks({ mac: 'n' }, NO_LINKS)).rejects.toMatchObject({ summary: 'm' });
});

test('a release is published whole or not at all, and renews the one notice', async () => {
  const release = (version: string) =>
    publishChangelog({ id: crypto.randomUUID(), version, markdown: 'nuevo' });
  // Fails the translations, which belong to the release; no changelog row may remain after that.
  answers.app_changelog_translations = refuse;
  await expect(release('1')).rejects.toThrow();
  expect(await sql('select version from app_changelogs')).toEqual([]);

  delete answers.app_changelog_translations;
  // Two older notices, so that the check below proves that one is renewed and the other goes.
  await sql(
    "insert into app_announcements (title, message, type) values ('a', 'a', 'changelog'), ('b', 'b', 'changelog')",
  );
  // The notice must be stored in Spanish even when the publisher reads the console in English.
  localStorage.setItem('app_language', 'en');
  expect(await release('2')).toEqual({ isTranslated: true, isAnnounced: true });
  localStorage.removeItem('app_language');
  expect(
    await sql('select message, last_sent_at is not null as is_new from app_announcements'),
  ).toEqual([{ message: '¡Hemos lanzado la versión 2!', is_new: true }]);

  // The notice is secondary: if it fails, the release still resolves and only reports it.
  answers.app_announcements = refuse;
  expect(await release('3')).toMatchObject({ isAnnounced: false });
});

test('an announcement whose answer was lost is stored and pushed once; an inactive one is not pushed', async () => {
  const push = vi.fn(() => Response.json({}));
  answers['notifications/announcements'] = push;
  loseNextAnswer('app_announcements');
  // Made by the caller and used for both attempts, which lets the second one be recognised as the
  // same announcement.
  const id = crypto.randomUUID();
  const columns = toColumns({ ...toForm(), title: 'hola', message: 'hoy' });
  await expect(createAnnouncement(id, columns)).rejects.toThrow();
  expect(await createAnnouncement(id, columns)).toEqual({ untranslated: false, noPush: false });
  expect(await sql('select created_by from app_announcements')).toEqual([{ created_by: user.id }]);
  await createAnnouncement(crypto.randomUUID(), { ...columns, is_active: false });
  // Checked after all three calls: the lost attempt, its repetition and the inactive announcement
  // add up to one push.
  expect(push).toHaveBeenCalledOnce();

  answers['translate_a/single'] = refuse;
  const read = async () => (await sql('select * from app_announcements where id = $1', [id]))[0];
  // No words change, so the refused translation does not matter and 'HOLA' stays.
  await editAnnouncement(await read(), { type: 'warning' });
  expect(await read()).toMatchObject({ type: 'warning', translations: { en: { title: 'HOLA' } } });
  expect(await editAnnouncement(await read(), { title: 'adiós' })).toEqual({ untranslated: true });
  expect(await read()).toMatchObject({ translations: { en: { title: 'adiós' } } });
});

test('an edit from an old list translates the present words, and replaces none unseen', async () => {
  const id = crypto.randomUUID();
  await createAnnouncement(id, toColumns({ ...toForm(), title: 'hola', message: 'hoy' }));
  const read = async () => (await sql('select * from app_announcements where id = $1', [id]))[0];
  const old = await read();
  await editAnnouncement(old, { title: 'adiós' });
  // `old` still says 'hola', but this edit touches only the message, so it is accepted. The
  // translation must take the title from the stored row: from `old` it would be 'HOLA'.
  await editAnnouncement(old, { message: 'mañana' });
  const words = { title: 'ADIÓS', message: 'MAÑANA' };
  expect(await read()).toMatchObject({ title: 'adiós', translations: { en: words } });

  const translate = answers['translate_a/single'];
  answers['translate_a/single'] = refuse;
  expect(await editAnnouncement(await read(), { type: 'error' })).toEqual({ untranslated: false });
  // Somebody else changes the message while the translation is under way. The edit has to notice
  // and translate the new words, or 'MAÑANA' would stand beside 'luego'. Later calls write the
  // same value, so a second round finds nothing new.
  answers['translate_a/single'] = async (...request) => {
    await sql("update app_announcements set message = 'luego' where id = $1", [id]);
    return translate?.(...request) as Response;
  };
  await editAnnouncement(await read(), { title: 'vuelvo' });
  expect(await read()).toMatchObject({
    message: 'luego',
    translations: { en: { title: 'VUELVO', message: 'LUEGO' } },
  });
  await editAnnouncement(await read(), { title: 'adiós' });

  // The title in `old` is 'hola' while 'adiós' is stored, so the edit would replace words its
  // author never saw. The error carries the present row as `stored`, and an edit based on that
  // goes through.
  const refused = await editAnnouncement(old, { title: 'buenas' }).catch((error) => error);
  expect(refused).toMatchObject({ summary: 'adiós' });
  await editAnnouncement(refused.stored, { title: 'buenas' });
  expect(await read()).toMatchObject({ title: 'buenas' });

  const { result } = mount(useAnnouncements);
  // The list must show the row first, otherwise the empty list at the end would prove nothing.
  await waitFor(() => expect(result.current.data).toHaveLength(1));
  await sql('delete from app_announcements');
  await expect(editAnnouncement(old, { title: 'nada' })).rejects.toSatisfy(isMissingRow);
  await waitFor(() => expect(result.current.data).toEqual([]));
});

test('a change of roles leaves the name as the user has changed it meanwhile', async () => {
  const tester = await createUser('renamed');
  await sql("update app_users set full_name = 'Nueva' where id = $1", [tester.id]);
  await saveUser(tester.id, { roles: {} });
  const name = async () =>
    (await sql('select full_name from app_users where id = $1', [tester.id]))[0].full_name;
  expect(await name()).toBe('Nueva');
  // Changes the name after the first request to the table has been answered. A save that wrote
  // back the name it had just read would undo 'Más nueva'.
  answers['/app_users'] = async (_url, send) => {
    delete answers['/app_users'];
    const answer = await send();
    // Between the two requests of the save.
    await sql("update app_users set full_name = 'Más nueva' where id = $1", [tester.id]);
    return answer;
  };
  await saveUser(tester.id, { roles: {} });
  expect(await name()).toBe('Más nueva');
});

test('no reset mail leaves without its line in the log', async () => {
  const tester = await createUser('forgetful');
  answers['/log_audit_action'] = refuse;
  // Would succeed if asked, so only the order of the steps, log before mail, keeps it from being
  // called.
  const asked = vi.fn(() => Response.json({}));
  answers['/recover'] = asked;
  await expect(sendPasswordReset(tester.id, tester.email)).rejects.toThrow();
  expect(asked).not.toHaveBeenCalled();
});

test('a role that the database does not let go is reported', async () => {
  const [support, tester] = [await createUser('helper'), await createUser('tester')];
  await grantRole(database, support.email, 'support');
  await grantRole(database, tester.email, 'beta_tester');
  // From here on requests are made as support instead of owner, and for that role the withdrawal
  // does not take effect.
  await signIn(support);
  const [role] = await sql("select id from app_roles where name = 'beta_tester'");
  await expect(
    saveUser(tester.id, { full_name: 'T', roles: { [role.id]: false } }),
  ).rejects.toThrow('not withdrawn');
});

test('only the first claim holds, and its line tells no address', async () => {
  await loadTexts('es', 'admin');
  const [chat] = await sql(
    "insert into support_chats (subject, type) values ('Hola', 'ticket') returning *",
  );
  // The name is itself an email address. The customer must read 'un asesor' in its place.
  const nameless = await createUser('nameless', { name: 'nameless@example.org' });
  await grantRole(database, nameless.email, 'support');
  await signIn(nameless);
  expect(await claimConversation(chat)).toBe(true);
  await signIn(user);
  // `chat` is the row from before the first claim, so the refusal has to come from what is stored
  // now. The single message below shows that the losing claim wrote none.
  expect(await claimConversation(chat)).toBe(false);
  expect(await sql('select message from support_messages')).toEqual([
    { message: 'SYSTEM_MSG::Serás atendido por: un asesor' },
  ]);
});

test('a claim and a close whose answers were lost still tell the customer', async () => {
  await loadTexts('es', 'admin');
  const [chat] = await sql("insert into support_chats (subject) values ('Hola') returning *");
  for (const change of [claimConversation, closeConversation]) {
    loseNextAnswer('support_chats');
    expect(await change(chat)).toBe(true);
  }
  expect(await sql('select from support_messages where chat_id = $1', [chat.id])).toHaveLength(2);
});

test.each([
  ['claim', claimConversation],
  ['close', closeConversation],
])('a %s that hangs gives up', async (_name, change) => {
  const [chat] = await sql("insert into support_chats (subject) values ('Hola') returning *");
  // Every time limit has run out at once, so the test need not wait. A change that set no limit
  // would succeed and fail the test.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => AbortSignal.abort());
  await expect(change(chat)).rejects.toThrow();
  // The afterEach above restores only stubbed globals, not this spy.
  vi.restoreAllMocks();
});

test('lists and figures go beyond the row cap, and count other people’s rows', async () => {
  // The rows in app_users that the next statements read come from this insert. The 1100 users go
  // past the cap, and `total` also includes those who were there before.
  await sql(
    `insert into auth.users (id, email) select gen_random_uuid(), n || '@many.example' from generate_series(1, 1100) n`,
  );
  await sql(
    "insert into recipes (user_id, title) select id, 'Sopa' from app_users where email = '1@many.example'",
  );
  await sql(
    `insert into support_chats (user_id, subject, status, rating)
     select id, 'Hola', 'closed', 4 from app_users where email like '%@many.example'`,
  );
  const [{ total }] = await sql('select count(*)::int as total from app_users');
  const { result, unmount } = mount(() => ({
    list: useUsers().data,
    metrics: useOwnerMetrics().data,
  }));
  // Stays undefined until both the list and the metrics have arrived.
  await waitFor(() => expect(result.current.list && result.current.metrics).toBeDefined(), {
    timeout: 20_000,
  });
  expect(result.current.list?.users).toHaveLength(total);
  expect(result.current.metrics).toMatchObject({
    userCount: total,
    satisfaction: { totalRatings: 1100 },
    recipesCount: 1,
  });
  unmount();

  // A count that failed must stay undefined, not turn into 0, while the other figures remain. Two
  // waits of 20 seconds explain the limit of 40 for the test.
  answers['/count_service_rows'] = refuse;
  const again = mount(useOwnerMetrics);
  const missing = { userCount: total, recipesCount: undefined };
  await waitFor(() => expect(again.result.current.data).toMatchObject(missing), {
    timeout: 20_000,
  });
  again.unmount();
}, 40_000);
