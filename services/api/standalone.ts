import { createServer, type IncomingMessage } from 'node:http';
import { addressOf } from '../http/callers.ts';
import { allowOrigins, answerPreflight } from '../http/cors.ts';
import { closeServer, listen, urlOf } from '../http/listening.ts';
import { sendResponse, toRequest } from '../http/messages.ts';
import { errorForms, toRefusal } from '../http/refusal.ts';
import { type Api, type ApiSettings, apiBodyLimit, createApi } from './index.ts';

export interface StandaloneOptions extends ApiSettings {
  /** Any free port when absent. */
  port?: number;
  host?: string;
  /** How many reverse proxies stand in front, each adding to X-Forwarded-For. */
  proxies?: number;
}

async function answer(api: Api, incoming: IncomingMessage, proxies: number): Promise<Response> {
  try {
    const request = await toRequest(incoming, urlOf(incoming), apiBodyLimit);
    if (request.method === 'OPTIONS') return answerPreflight(request.headers);
    request.headers.set('x-real-ip', addressOf(incoming, proxies));
    return allowOrigins(await api.answer(request));
  } catch (error) {
    const refusal = toRefusal(error);
    return allowOrigins(Response.json(errorForms.api(refusal), { status: refusal.status }));
  }
}

/** The API on a port of its own, beside a hosted project. */
export async function startApi(options: StandaloneOptions) {
  const { port = 0, host = '127.0.0.1', proxies = 0, ...settings } = options;
  const api = createApi(settings);
  const server = createServer(async (incoming, outgoing) =>
    sendResponse(await answer(api, incoming, proxies), outgoing),
  );
  const url = await listen(server, port, host);
  return {
    url,
    settle: api.settle,
    async stop() {
      await closeServer(server);
      await api.settle();
    },
  };
}
