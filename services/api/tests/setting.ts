import { afterAll, expect, vi } from 'vitest';
import { publicKey, serviceKeyOf } from '../../http/gate.ts';
import { grantRole } from '../../roles.ts';
import { startTestServices, type TestUser } from '../../testing.ts';
import { type StandaloneOptions, startApi } from '../standalone.ts';
import { startMailServer, startPushServer } from './standIns.ts';

// A test makes dozens of requests, some with slow hashes, perhaps on a busy machine.
vi.setConfig({ testTimeout: 60_000 });

export type Person = TestUser & { token: string };

/** `route` as in the route table; a body that is a text is sent as it stands. */
export const askAt =
  (url: string) => async (who: { token: string } | null, route: string, body?: unknown) => {
    const [method, path] = route.split(' ');
    const response = await fetch(url + path, {
      method,
      headers: who ? { authorization: `Bearer ${who.token}` } : {},
      body: typeof body === 'string' ? body : JSON.stringify(body),
    });
    return { status: response.status, body: await response.json() };
  };

export const refused = (status: number) => ({ status, body: { error: expect.any(String) } });

/** The API on its own in front of the services, as it stands beside a hosted project. */
export async function openApi() {
  const [services, mail, push] = await Promise.all([
    startTestServices(),
    startMailServer(),
    startPushServer(),
  ]);
  const { url, secrets, database } = services;
  const platform = { url, publicKey, serviceKey: serviceKeyOf(secrets.sessions) };
  const outlets = { mailer: mail.mailer, messaging: push.messaging, siteUrl: 'https://site.test' };
  const running: { stop(): Promise<void> }[] = [];
  afterAll(async () => {
    for (const server of [...running, services, mail, push]) await server.stop();
  });

  /** A further API with other settings, and limits of its own. */
  async function another(changes: Partial<StandaloneOptions> = {}) {
    const api = await startApi({ platform, ...outlets, ...changes });
    running.push(api);
    return { ...api, ask: askAt(api.url) };
  }

  const sql = (text: string, values?: unknown[]) => database.asPlatform((run) => run(text, values));
  let people = 0;

  async function newPerson(role?: string, metadata?: Record<string, unknown>): Promise<Person> {
    const user = await services.createUser(`person${++people}`, metadata);
    if (role) await grantRole(database, user.email, role);
    const { data } = await user.client.auth.getSession();
    return { ...user, token: data.session?.access_token ?? '' };
  }

  async function newGuestTicket(address: string, subject = 'Help'): Promise<string> {
    const { data, error } = await services.createClient().rpc('create_guest_ticket', {
      p_subject: subject,
      p_category: 'Bug',
      p_contact_email: address,
      p_contact_name: 'Leo',
      p_description: 'It broke',
      p_guest_pin: 'AB12CD',
      p_language: 'en',
    });
    if (error) throw error;
    return data;
  }

  const suspend = ({ id }: Person) =>
    sql('update app_users set is_suspended = true where id = $1', [id]);

  return {
    ...(await another()),
    services,
    platform,
    mail,
    push,
    another,
    sql,
    newPerson,
    newGuestTicket,
    suspend,
  };
}
