import { config } from '@/core/config';

/** The start page makes a few small requests: they go out without the database client, which weighs more than the page. */
async function request(path: string, init: RequestInit = {}): Promise<Response> {
  const response = await fetch(`${config.databaseUrl}/rest/v1/${path}`, {
    ...init,
    headers: { ...init.headers, apikey: config.publicKey },
  });
  if (!response.ok) throw new Error(`The service answered ${response.status}`);
  return response;
}

export const readRows = async (query: string): Promise<Record<string, unknown>[]> =>
  (await request(query)).json();

export async function readSettingValue(key: string): Promise<unknown> {
  const [row] = await readRows(`app_system_settings?select=value&key=eq.${key}&limit=1`);
  return row?.value;
}

export const insertRow = (table: string, row: object) =>
  request(table, {
    method: 'POST',
    headers: { 'content-type': 'application/json', prefer: 'return=minimal' },
    body: JSON.stringify(row),
    // The visitor may be leaving for the new tab already.
    keepalive: true,
  });
