/*
 * Sends push notifications to the devices of one user or of everybody. The handlers build the
 * message from the request or from fixed words; push then collects the device tokens, connects,
 * sends to several devices at once and reports the counts. Tokens that the messaging service calls
 * gone are deleted on the way. Reading ends before sending starts, so these deletions can't shift
 * the pages being read.
 */
import { readJson } from '../http/messages.ts';
import { Refusal } from '../http/refusal.ts';
import type { ApiCall, ApiHandler } from './call.ts';
import { optionalText, requiredText, uuidOf } from './input.ts';
import type { PushMessage } from './messaging.ts';
import type { DataClient } from './platform.ts';
import { texts } from './texts.ts';

const tokenTable = 'app_user_fcm_tokens';
const sentAtOnce = 20;
const general = { category: 'system', channelId: 'general_channel' };

/** Each once: a device with several accounts has its token under all of them. */
async function readTokens(data: DataClient, userId?: string): Promise<Set<string>> {
  const tokens = new Set<string>();
  // Until an empty page, because a project may cap its pages at any length.
  for (let offset = 0; ; ) {
    // The fixed order keeps pages from overlapping or leaving gaps while the table stays the same.
    const page = await data.select<{ token: string }>(tokenTable, {
      select: 'token',
      ...(userId && { user_id: `eq.${userId}` }),
      order: 'user_id,token',
      limit: '1000',
      offset: String(offset),
    });
    if (!page.length) return tokens;
    for (const { token } of page) tokens.add(token);
    // Advances by what came, not by the limit: if pages are capped at 500, the offsets are 0, 500,
    // 1000 and so on.
    offset += page.length;
  }
}

/** To the devices of one user, or of all. */
async function push({ context, caller }: ApiCall, message: PushMessage, userId?: string) {
  const { messaging, platform } = context;
  if (!messaging) throw new Refusal(503, 'no_push', 'Push notifications are not configured');
  const words = texts[caller.language].push;
  const failure = new Refusal(502, 'push_failed', words.failed);
  // A user's own tokens are read with that user's rights; those of somebody else, or of everybody,
  // need the service client.
  const tokens = await readTokens(userId === caller.id ? caller.data : platform.asService, userId);
  const send = await messaging.connect().catch((error: Error) => {
    console.error(`Push messages can't be sent: ${error.message}`);
    throw failure;
  });

  const counts = { sent: 0, gone: 0, failed: 0 };
  // One iterator shared by the 20 loops below: each token is handed out once, and a loop that is
  // done with one takes the next. Leaving a loop early would close the iterator for the others.
  const waiting = tokens.values();
  async function sendWaiting(): Promise<void> {
    for (const token of waiting) {
      const delivery = await send(token, message);
      counts[delivery] += 1;
      if (delivery !== 'gone') continue;
      // One that stays is found again by the next message.
      await platform.asService.delete(tokenTable, { token: `eq.${token}` }).catch(() => {});
    }
  }
  await Promise.all(Array.from({ length: sentAtOnce }, sendWaiting));

  const { sent, failed } = counts;
  // With 3 sent, 1 failed and 2 gone, the answer says 3 of 4: devices that are gone don't count.
  // If they are all gone or there were none, this is no failure and sent is 0.
  if (failed && !sent) throw failure;
  return { sent, failed, message: words.sent(sent, sent + failed) };
}

function shorten(text: string, longest: number): string {
  // Spreading splits by code points, so a cut never halves a surrogate pair. The ellipsis counts:
  // of 101 characters with a limit of 100, 99 stay.
  const characters = [...text];
  return characters.length > longest ? `${characters.slice(0, longest - 1).join('')}…` : text;
}

/** A whole message may weigh 4 KB, an announcement much more. */
const wordsOf = ({ title, body }: Record<string, unknown>) => ({
  title: shorten(requiredText(title, 'title', 1000), 100),
  body: shorten(requiredText(body, 'body', 100_000), 500),
});

export const pushAnnouncement: ApiHandler = async (call) => {
  const given = await readJson(call.request);
  const data = {
    ...general,
    type: 'announcement',
    url: optionalText(given.link, 'link', 1000),
    buttonText: shorten(optionalText(given.buttonText, 'buttonText', 1000), 50),
  };
  return push(call, { ...wordsOf(given), data });
};

export const pushTest: ApiHandler = async (call) => {
  const { id, email, language } = call.caller;
  const data = { ...general, type: 'test', targetUserId: id, accountEmail: email };
  const outcome = await push(call, { ...wordsOf(await readJson(call.request)), data }, id);
  // Somebody testing their own device should learn that none was reached, which push itself
  // doesn't treat as an error.
  if (!outcome.sent) throw new Refusal(409, 'no_device', texts[language].push.noDevice);
  return outcome;
};

/** In both languages: only a user's own token tells which one they read. */
const suspensionWords = {
  title: 'Cuenta suspendida · Account suspended',
  body: 'Tu cuenta de Corvelle ha sido suspendida. Your Corvelle account has been suspended.',
};

export const pushSuspension: ApiHandler = async (call) => {
  // Must be a UUID before it goes into the filters below.
  const id = uuidOf(call.parts.id, 'The user’s id');
  const [account] = await call.caller.data.select<{ email: string | null; is_suspended: boolean }>(
    'app_users',
    { select: 'email,is_suspended', id: `eq.${id}` },
  );
  if (!account) throw new Refusal(404, 'not_found', 'There is no such account');
  // Keeps the message from telling somebody of a suspension that isn't in force.
  if (!account.is_suspended)
    throw new Refusal(409, 'not_suspended', 'The account is not suspended');
  // Push data holds strings only, so a missing address becomes an empty one.
  const recipient = { targetUserId: id, accountEmail: account.email ?? '' };
  const data = { ...general, ...recipient, type: 'suspension', icon: 'block' };
  return push(call, { ...suspensionWords, data }, id);
};
