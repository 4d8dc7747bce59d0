/*
 * Sends push messages through Firebase Cloud Messaging on behalf of a service account. The account
 * file is read once, when the messaging object is created, and a bad file throws there. Connecting
 * trades a signed claim for an access token, kept in a grant that all senders of this object
 * share, and returns a function that sends one message to one device.
 */
import { createPrivateKey, sign } from 'node:crypto';
import { readFileSync } from 'node:fs';

export interface PushMessage {
  title: string;
  body: string;
  data: Record<string, string>;
}

/** "gone": the device has given its token up. */
type Delivery = 'sent' | 'gone' | 'failed';

export interface Messaging {
  /** Gives a sender that is good for some minutes; throws when the account is refused. */
  connect(): Promise<(token: string, message: PushMessage) => Promise<Delivery>>;
}

const scope = 'https://www.googleapis.com/auth/firebase.messaging';
const timeoutMs = 10_000;
const grantSeconds = 3600;

/**
 * A missing private key makes createPrivateKey throw, so it ends in the same error as an
 * unreadable file or a missing field.
 */
function readAccount(file: string) {
  try {
    const { project_id, client_email, private_key, token_uri } = JSON.parse(
      readFileSync(file, 'utf8'),
    );
    if (project_id && client_email && token_uri) {
      return { project_id, client_email, token_uri, key: createPrivateKey(private_key) };
    }
  } catch {
    // Without the cause, which could quote the key.
  }
  throw new Error(`${file} is not a service-account file that can be read.`);
}

const encode = (value: unknown) => Buffer.from(JSON.stringify(value)).toString('base64url');

/** The messaging service's HTTP v1 interface. */
export function createMessaging(file: string, origin = 'https://fcm.googleapis.com'): Messaging {
  const account = readAccount(file);
  let grant = { token: '', renewAt: 0 };

  async function requestGrant(): Promise<typeof grant> {
    // JWT times are in whole seconds, whereas renewAt is in milliseconds.
    const iat = Math.floor(Date.now() / 1000);
    const claims = { iss: account.client_email, aud: account.token_uri, scope };
    // The signature covers exactly this text, so the same string must go into the assertion;
    // encoding the claims again could change it.
    const signed = `${encode({ alg: 'RS256', typ: 'JWT' })}.${encode({ ...claims, iat, exp: iat + grantSeconds })}`;
    const signature = sign('sha256', Buffer.from(signed), account.key).toString('base64url');
    const response = await fetch(account.token_uri, {
      method: 'POST',
      body: new URLSearchParams({
        grant_type: 'urn:ietf:params:oauth:grant-type:jwt-bearer',
        assertion: `${signed}.${signature}`,
      }),
      signal: AbortSignal.timeout(timeoutMs),
    });
    if (!response.ok) throw new Error(`The service account was refused with ${response.status}`);
    const given = (await response.json()) as { access_token: string; expires_in: number };
    // Half its life is left for a long broadcast.
    return { token: given.access_token, renewAt: Date.now() + (given.expires_in * 1000) / 2 };
  }

  // The grant is read at each sending, so a renewal by a later connect also serves senders handed
  // out before.
  async function send(token: string, { title, body, data }: PushMessage): Promise<Delivery> {
    const android = { priority: 'HIGH', notification: { channel_id: data.channelId } };
    const response = await fetch(`${origin}/v1/projects/${account.project_id}/messages:send`, {
      method: 'POST',
      headers: { authorization: `Bearer ${grant.token}`, 'content-type': 'application/json' },
      body: JSON.stringify({ message: { token, notification: { title, body }, data, android } }),
      signal: AbortSignal.timeout(timeoutMs),
    });
    const answer = await response.text();
    if (response.ok) return 'sent';
    // The message counts as failed and isn't repeated, but the next connect asks for a new grant.
    if (response.status === 401) grant.renewAt = 0;
    // A 404 alone could also mean a wrong project, and must not cost everybody's tokens.
    return answer.includes('"UNREGISTERED"') ? 'gone' : 'failed';
  }

  return {
    async connect() {
      // A grant given for 3600 seconds is used again for the first 1800, so a sender starts with
      // about half an hour or more.
      if (Date.now() >= grant.renewAt) grant = await requestGrant();
      // Network errors and timeouts become "failed" instead of rejecting, so one device can't
      // break off a broadcast.
      return (token, message) => send(token, message).catch(() => 'failed');
    },
  };
}
