/*
 * Sets up, checks, changes and recovers the six-digit PIN of the signed-in caller. The handlers
 * check the format and leave the verdict to database functions, whose results they turn into a
 * success or a refusal in the caller's language. Recovery alone uses the service client, and so
 * has to name the user itself.
 */
import { readJson } from '../http/messages.ts';
import { Refusal } from '../http/refusal.ts';
import { greet, layOut } from '../mailbox/layout.ts';
import type { Caller } from './access.ts';
import type { ApiHandler } from './call.ts';
import { badInput } from './input.ts';
import { needWorkingMailer, refuseMail } from './mail.ts';
import { texts } from './texts.ts';

interface Attempt {
  found: boolean;
  valid: boolean;
  locked: boolean;
  remaining: number;
}

/** The hash that the client sends beside it is unsalted, as good as the PIN itself, and ignored. */
function pinOf(value: unknown, { language }: Caller): string {
  // Must be a string: as a number, 001234 would lose its leading zeros.
  if (typeof value === 'string' && /^[0-9]{6}$/.test(value)) return value;
  throw badInput(texts[language].pin.malformed);
}

/**
 * The order matters: a locked PIN is reported as locked even when the attempt is also not valid.
 * The count of remaining attempts goes along only with a wrong PIN.
 */
function needValid({ found, valid, locked, remaining }: Attempt, { language }: Caller): void {
  const words = texts[language].pin;
  if (!found) throw new Refusal(404, 'no_pin', words.missing);
  if (locked) throw new Refusal(429, 'pin_locked', words.locked);
  if (!valid) throw new Refusal(401, 'wrong_pin', words.wrong, { remaining });
}

export const readPinStatus: ApiHandler = async ({ caller }) => ({
  hasPin: await caller.data.call<boolean>('has_admin_pin'),
});

export const setUpPin: ApiHandler = async ({ caller, request }) => {
  const p_pin = pinOf((await readJson(request)).pin, caller);
  await caller.data.call('set_admin_pin', { p_pin }).catch((error: Refusal) => {
    // 23505 is PostgreSQL's code for a unique violation, here a PIN that exists already. Other
    // errors pass on unchanged.
    if (error.code !== '23505') throw error;
    throw new Refusal(409, 'pin_exists', texts[caller.language].pin.exists);
  });
  return { success: true };
};

export const verifyPin: ApiHandler = async ({ caller, request }) => {
  const p_pin = pinOf((await readJson(request)).pin, caller);
  needValid(await caller.data.call<Attempt>('verify_admin_pin', { p_pin }), caller);
  return { valid: true };
};

export const changePin: ApiHandler = async ({ caller, request }) => {
  const { oldPin, newPin } = await readJson(request);
  // Both formats are checked before the database is asked, so a malformed new PIN never gets as
  // far as a try with the old one.
  const pins = { p_old_pin: pinOf(oldPin, caller), p_new_pin: pinOf(newPin, caller) };
  needValid(await caller.data.call<Attempt>('change_admin_pin', pins), caller);
  return { success: true };
};

/**
 * The steps are check the mailer, draw, send, store. A mail failure throws before the store call,
 * whether it shows in the check or in the sending.
 */
export const recoverPin: ApiHandler = async ({ caller, context }) => {
  const { id, email, language } = caller;
  const words = texts[language].pin;
  const mailer = await needWorkingMailer(context, language);
  const { asService } = context.platform;
  const pin = await asService.call<string | null>('draw_admin_pin', { p_user_id: id });
  // No PIN drawn means that the last draw was too recent; nothing is mailed or stored then.
  if (!pin) throw new Refusal(429, 'too_soon', words.tooSoon);
  const mail = layOut(language, words.subject, [
    greet(language, ''),
    words.reason,
    { code: `PIN: ${pin}` },
    { note: words.ending },
  ]);
  await mailer.send({ to: email, ...mail }).catch(refuseMail(words.unsent));
  // Stored only after the mail has left: otherwise nobody would know the new PIN.
  await asService.call('store_admin_pin', { p_user_id: id, p_pin: pin });
  return { success: true, message: words.sent };
};
