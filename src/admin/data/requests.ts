import { type UseQueryOptions, useQuery } from '@tanstack/react-query';
import { config } from '@/core/config';
import { defineQuery } from '@/core/data';
import { db } from '@/core/data/database';
import type { Json } from '@/core/data/database.types';

/** What the console reads is about other people, so it never reaches the device's storage. */
export const consoleQuery = <Data>(name: string, read: (userId: string) => Promise<Data>) =>
  defineQuery(`admin_${name}`, read, { persist: false })();

/** Read when a tab opens, and forgotten when it closes. */
export const useConsoleQuery = <Data>(query: UseQueryOptions<Data>) =>
  useQuery({ gcTime: 0, staleTime: 0, ...query });

/** Never throws: what it records has been done already. */
export async function logAudit(action: string, about: { target?: string; details?: Json } = {}) {
  const call = db.rpc('log_audit_action', {
    p_action: action,
    p_target_id: about.target,
    p_details: about.details,
  });
  const { error } = await call.abortSignal(AbortSignal.timeout(15_000));
  if (error) console.error(`${action} is missing from the audit log:`, error);
}

export interface AdminFetchResult<Data> {
  ok: boolean;
  status: number;
  data: (Partial<Data> & { error?: string; message?: string }) | null;
}

/** Calls the REST API as the signed-in user. An error status is an answer; only no answer throws. */
export async function adminFetch<Data = unknown>(
  path: `/api/${string}`,
  { headers, ...options }: Omit<RequestInit, 'headers'> & { headers?: Record<string, string> } = {},
): Promise<AdminFetchResult<Data>> {
  const { session } = (await db.auth.getSession()).data;
  if (!session) throw new Error('No active session');
  const response = await fetch(`${config.apiOrigin || location.origin}${path}`, {
    ...options,
    headers: {
      'Content-Type': 'application/json',
      Authorization: `Bearer ${session.access_token}`,
      ...headers,
    },
  });
  // A host without the API, or a Wi-Fi sign-in, answers every address with a page and 200.
  const isPage = response.headers.get('content-type')?.includes('text/html');
  return {
    ok: response.ok && !isPage,
    status: response.status,
    data: await response.json().catch(() => null),
  };
}

export const adminPost = <Data = unknown>(path: `/api/${string}`, body?: object) =>
  adminFetch<Data>(path, { method: 'POST', body: body && JSON.stringify(body) });
