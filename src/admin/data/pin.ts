import { queryClient } from '@/core/data';
import { isCryptoAvailable } from '@/core/device/cipher';
import { adminFetch, adminPost, consoleQuery, useConsoleQuery } from './requests';

export const PIN_LENGTH = 6;

/** Empty on pages without a secure context, which can't compute it; the server checks the PIN itself. */
export async function sha256Hex(text: string): Promise<string> {
  if (!text || !isCryptoAvailable()) return '';
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('');
}

const needsPinQuery = consoleQuery('needs_pin', async () => {
  const { ok, data } = await adminFetch<{ hasPin: boolean }>('/api/admin/pin/status');
  return ok && data?.hasPin === false;
});

/** True only once the server has said that there is no PIN. */
export const useNeedsPin = (isAdmin: boolean) =>
  useConsoleQuery({ ...needsPinQuery, enabled: isAdmin }).data === true;

const pinBody = async (pin: string) => ({ pin, rawPin: pin, hashedPin: await sha256Hex(pin) });

export async function setUpPin(pin: string) {
  const answer = await adminPost('/api/admin/pin/setup', await pinBody(pin));
  // 409: another tab, or an attempt whose answer was lost, has stored one.
  if (answer.ok || answer.status === 409) queryClient.setQueryData(needsPinQuery.queryKey, false);
  return answer;
}

export const verifyPin = async (pin: string) =>
  adminPost<{ valid: boolean; remaining: number }>('/api/admin/pin/verify', await pinBody(pin));

export const changeAdminPin = async (oldPin: string, newPin: string) =>
  adminPost('/api/admin/pin/change', {
    oldPin,
    rawOldPin: oldPin,
    hashedOldPin: await sha256Hex(oldPin),
    newPin,
    rawNewPin: newPin,
    hashedNewPin: await sha256Hex(newPin),
  });

export const recoverAdminPin = () => adminPost<{ success: boolean }>('/api/admin/pin/recover');
