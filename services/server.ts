/*
 * Runs the auth, REST, storage, realtime and API services behind one HTTP server. startServices
 * opens the secrets, database and storage, starts to listen, and then builds the routes, which
 * need the server's address. From there handle sends whatever answer finds for a request: a
 * service's reply, a page for this machine only, or a file of the client. Realtime connections
 * arrive as upgrades and take a way of their own. stop ends it all in a fixed order.
 */
import { once } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { type Api, apiBodyLimit, apiRoots, createApi } from './api/index.ts';
import type { Messaging } from './api/messaging.ts';
import { createAuth } from './auth/index.ts';
import { callerAt } from './auth/limits.ts';
import type { Site } from './auth/redirects.ts';
import { withFactorNotices } from './auth/secondFactor.ts';
import { noteAddressChanges, withAddressMails } from './auth/staffChanges.ts';
import { answerConsole, consolePath, forgetAddress, noteAddress } from './console.ts';
import { openDatabase } from './database/index.ts';
import { type BodyShare, createBodyBudget, megabyte } from './http/bodies.ts';
import { addressOf, isThisMachine } from './http/callers.ts';
import { createClientFiles } from './http/client-files.ts';
import { publicKey, serviceKeyOf } from './http/gate.ts';
import { closeServer, listen, urlOf } from './http/listening.ts';
import { sendResponse, toHead, toRequest } from './http/messages.ts';
import { errorForms, toRefusal } from './http/refusal.ts';
import { callRoute, findRoute, type Route, refuse } from './http/routes.ts';
import { readSecrets, type Secrets } from './http/secrets.ts';
import { createUnreadLimit, type LimitUnread } from './http/unread.ts';
import { mailboxPaths, noteMailboxKey, serveMailbox } from './mailbox/index.ts';
import type { Mailer } from './mailbox/mailer.ts';
import { prepareMailbox } from './mailbox/mails.ts';
import { createMailboxMailer, createOutbox } from './mailbox/outbox.ts';
import { createRealtime } from './realtime/index.ts';
import { createRest } from './rest/index.ts';
import { createStorage, isStorageLink, type Storage } from './storage/index.ts';
import { largestFile } from './storage/objects.ts';
import type { Database } from './types.ts';

export interface ServicesOptions {
  /** Any free port when absent. */
  port?: number;
  host?: string;
  /** Where everything is kept; in memory when absent. */
  dataDir?: string;
  /** The built client. */
  clientDir?: string;
  /** The address people use, when it isn't the server's own. */
  siteUrl?: string;
  /** Further beginnings of addresses that links in mails may lead to. */
  appUrls?: string[];
  /** Mails stay in the mailbox when absent. */
  mailer?: Mailer;
  messaging?: Messaging;
  /** How many reverse proxies stand in front, each adding to X-Forwarded-For. */
  proxies?: number;
}

/**
 * Handed out only once the mailbox is prepared. From then on it is the caller who must call stop.
 */
export interface Services {
  url: string;
  database: Database;
  secrets: Secrets;
  stop(): Promise<void>;
}

/** The beginnings of all paths that are no pages. */
export const servicePaths = [
  '/auth/v1',
  '/rest/v1',
  '/storage/v1',
  '/realtime/v1',
  '/mailbox',
  ...apiRoots,
];

/**
 * Tested against the raw address, so a query or a longer path may follow. A new route or function
 * that writes mails must be added here, or its request won't start the outbox.
 */
const mayWriteMail =
  /^\/auth\/v1\/(signup|recover|resend|user|verify)|^\/rest\/v1\/rpc\/(admin_update_user_email|enable_totp)/;

const createRoutes = (
  database: Database,
  secrets: Secrets,
  site: Site,
  storage: Storage,
  api: Api,
  keepsMail: boolean,
): Route[] => [
  {
    prefix: '/auth/v1',
    service: createAuth({ database, key: secrets.sessions, site, keepsMail }),
    errorForm: errorForms.auth,
    // Links in mails are opened by a browser, which sends no key along.
    access: ({ method }, path) => (method === 'GET' && path === '/verify' ? 'open' : 'key'),
    // Reading a password takes four times as long when it is twice as long, and holds up everybody.
    bodyLimit: 16 * 1024,
  },
  {
    prefix: '/rest/v1',
    service: withFactorNotices(database, withAddressMails(database, site, createRest(database))),
    errorForm: errorForms.rest,
    access: () => 'key',
    // A finance backup of some 25,000 transactions.
    bodyLimit: 16 * megabyte,
  },
  {
    prefix: '/storage/v1',
    service: storage.service,
    admit: storage.admit,
    errorForm: errorForms.storage,
    access: ({ method }, path) => (isStorageLink(method, path) ? 'open' : 'key'),
    // The largest file, and the form around it.
    bodyLimit: largestFile + megabyte,
  },
  ...apiRoots.map(
    (prefix): Route => ({
      prefix,
      service: ({ request }) => api.answer(request),
      errorForm: errorForms.api,
      access: () => 'open',
      bodyLimit: apiBodyLimit,
    }),
  ),
];

/**
 * Built once after the server listens, and shared by all requests.
 */
interface ServerContext {
  database: Database;
  secrets: Secrets;
  routes: Route[];
  proxies: number;
  shareFor: (network: string) => BodyShare;
  limitUnread: LimitUnread;
  readClientFile: (request: Request) => Promise<Response>;
}

async function answer(context: ServerContext, incoming: IncomingMessage): Promise<Response> {
  const { database, secrets, routes } = context;
  const url = urlOf(incoming);
  // Errors of a service are answered in that service's own form, which its clients can read.
  // Errors of pages go on to handle, which answers in plain text.
  const route = findRoute(routes, url.pathname);
  if (route) {
    try {
      const head = toHead(incoming, url);
      // Replaces whatever the caller sent under this name, so services see the address worked out
      // from the connection and the number of proxies.
      head.headers.set('x-real-ip', addressOf(incoming, context.proxies));
      return await callRoute(route, head, incoming, secrets.sessions, context.shareFor);
    } catch (error) {
      return refuse(route, error);
    }
  }
  // Pages take no body, and the command line sends a short one.
  const request = await toRequest(incoming, url, 4096);
  const isPrivate = mailboxPaths.includes(url.pathname) || url.pathname === consolePath;
  if (!isPrivate) return context.readClientFile(request);
  // Stands before both private pages, so neither is answered for callers from elsewhere.
  if (!isThisMachine(incoming)) {
    return new Response('Only this machine itself can open this page.', { status: 403 });
  }
  if (url.pathname === consolePath) return answerConsole(database, secrets, request);
  return serveMailbox(database, request, secrets.mailbox);
}

/**
 * Node gives a response its socket only when its turn on the connection comes, so a missing socket
 * means that an earlier answer is still under way.
 */
async function handle(context: ServerContext, incoming: IncomingMessage, outgoing: ServerResponse) {
  // Only after the answer before, or many large ones could wait behind each other on one connection.
  if (!outgoing.socket) await once(outgoing, 'socket');
  try {
    await sendResponse(await answer(context, incoming), outgoing);
    // Reached only when the answer went out without an error.
    context.limitUnread(callerAt(addressOf(incoming, context.proxies)), incoming.socket);
  } catch (error) {
    // The failure may come in the middle of an answer. Once the headers are out, writing them
    // again would throw, so the status stays as it was sent.
    const { status, message } = toRefusal(error);
    if (!outgoing.headersSent) outgoing.writeHead(status, { 'content-type': 'text/plain' });
    outgoing.end(message);
  }
}

const noClient = async () =>
  new Response('The client is not part of this server.', { status: 404 });

export async function startServices(options: ServicesOptions = {}): Promise<Services> {
  // Port 0 lets the system choose a free one; url then holds the real one.
  const { port = 0, host = '127.0.0.1', dataDir, clientDir, appUrls = [], proxies = 0 } = options;
  const secrets = await readSecrets(dataDir);
  const database = await openDatabase({ dataDir });
  const storage = await createStorage({ database, key: secrets.files, dataDir });
  // Stays undefined without a mailer, hence the question marks wherever it is used.
  const outbox = options.mailer && createOutbox(database, options.mailer);
  const server = createServer();
  const limitUnread = createUnreadLimit(server);
  const realtime = createRealtime({ database, key: secrets.sessions, proxies, limitUnread });
  // Declared ahead of its value because stop uses it, and stop may run before the API exists.
  let api: Api | undefined;

  // Also cleans up after a failed start, so it must cope with parts that were never made.
  async function stop(): Promise<void> {
    // First, because the API does its work through this very server.
    await api?.settle();
    await outbox?.close();
    storage.close();
    await realtime.close();
    await closeServer(server);
    if (dataDir) await forgetAddress(dataDir);
    // Last, because the parts closed above work with the database.
    await database.close();
  }

  try {
    // Nothing between here and the handlers below may wait. An await there would leave a time in
    // which the server accepts requests that nobody answers.
    const url = await listen(server, port, host);
    // The API reaches the platform over HTTP like any client, but with the service key. That is
    // why it can be made only once the address is known.
    api = createApi({
      platform: { url, publicKey, serviceKey: serviceKeyOf(secrets.sessions) },
      mailer: options.mailer ?? createMailboxMailer(database),
      messaging: options.messaging,
      siteUrl: options.siteUrl ?? url,
    });
    const site = {
      url: options.siteUrl ?? url,
      hasOtherNames: !options.siteUrl,
      appUrls,
      servicePaths,
    };
    const context: ServerContext = {
      database,
      secrets,
      routes: createRoutes(database, secrets, site, storage, api, !options.mailer),
      proxies,
      shareFor: createBodyBudget(),
      limitUnread,
      readClientFile: clientDir ? createClientFiles(clientDir) : noClient,
    };
    server.on('request', (incoming, outgoing) => handle(context, incoming, outgoing));
    // Runs beside the handler above. "close" comes after the answer is finished or the connection
    // broken, so sending mails doesn't hold up the caller.
    server.on('request', (incoming, outgoing) => {
      if (mayWriteMail.test(incoming.url ?? '')) outgoing.once('close', () => outbox?.flush());
    });
    server.on('upgrade', (incoming, socket, head) => {
      // Node leaves an upgraded socket to this handler, and an error that nobody listens for would
      // end the whole process.
      socket.on('error', () => socket.destroy());
      const { pathname, searchParams } = urlOf(incoming);
      // Other paths have no use for an upgrade; their sockets would stay open if they weren't
      // destroyed.
      if (pathname === '/realtime/v1/websocket')
        realtime.upgrade(incoming, socket, head, searchParams);
      else socket.destroy();
    });
    // Only a server with a data directory leaves its address there; stop calls forgetAddress for
    // the same directory.
    if (dataDir) await noteAddress(dataDir, url);
    if (dataDir) await noteMailboxKey(dataDir, secrets.mailbox);
    // Pages are served already; whatever needs the database waits until it is open.
    await prepareMailbox(database, !options.mailer);
    await noteAddressChanges(database, site);
    return { url, database, secrets, stop };
  } catch (error) {
    // A failed start, such as one on a port in use, must not leave the database or the server
    // open. The caller still gets the first error, unless stopping fails too.
    await stop();
    throw error;
  }
}
