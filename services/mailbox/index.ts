import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { isSecret } from '../http/secrets.ts';
import type { Database } from '../types.ts';
import { escapeHtml } from './layout.ts';
import { listMails, type Mail } from './mails.ts';

const style = `
  :root { color-scheme: light dark; font: 16px/1.6 system-ui, sans-serif; }
  body { max-width: 44rem; margin: 0 auto; padding: 2rem 1rem 4rem;
    background: light-dark(#f4f4f7, #15151b); color: light-dark(#1d1d24, #ececf2); }
  h1 { margin: 0; font-size: 1.5rem; }
  header p, .to, time { color: light-dark(#5b5b66, #a9a9b8); }
  article { margin-top: 1rem; padding: 1.25rem 1.5rem; border-radius: 1.25rem;
    background: light-dark(#fff, #20202a); }
  h2 { margin: 0; font-size: 1.1rem; }
  .to { margin: 0 0 1rem; font-size: .875rem; overflow-wrap: anywhere; }
  .text { white-space: pre-line; overflow-wrap: anywhere; }
  a { color: light-dark(#3a3ac8, #aeb0ff); }`;

const withLinks = (text: string) =>
  text
    .split(/(https?:\/\/\S+)/)
    .map((part, index) => {
      const safe = escapeHtml(part);
      return index % 2 ? `<a href="${safe}">${safe}</a>` : safe;
    })
    .join('');

const article = ({ to, subject, text, sentAt }: Mail) => `<article>
<h2>${escapeHtml(subject)}</h2>
<p class="to">${escapeHtml(to)} · <time datetime="${sentAt}">${sentAt.slice(0, 16).replace('T', ' ')} UTC</time></p>
<div class="text">${withLinks(text)}</div>
</article>`;

const lockedNotice = `<article lang="es">
<h2>Falta la llave del buzón</h2>
<p>Abre una vez la dirección <code>/mailbox?key=…</code> que <code>npm start</code> mostró en la terminal: este navegador la recordará. La llave también está en el archivo <code>.data/mailbox-key</code>.</p>
</article>
<article>
<h2>The mailbox needs its key</h2>
<p>Open the address <code>/mailbox?key=…</code> that <code>npm start</code> printed in the terminal, once: this browser will remember it. The key is also in the file <code>.data/mailbox-key</code>.</p>
</article>`;

const page = (content: string) => `<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Mailbox · Corvelle</title>
<style>${style}</style>
</head>
<body>
<header><h1>Mailbox</h1><p>Mails that Corvelle sends on this machine land here, newest first.</p></header>
<main>${content}</main>
</body>
</html>`;

const headers = {
  'cache-control': 'no-store',
  'referrer-policy': 'no-referrer',
  'content-security-policy':
    "default-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'none'; base-uri 'none'",
};

const pageHeaders = { ...headers, 'content-type': 'text/html; charset=utf-8' };

export const mailboxPaths = ['/mailbox', '/mailbox.json'];

export const noteMailboxKey = (dataDir: string, key: string) =>
  writeFile(join(dataDir, 'mailbox-key'), key, { mode: 0o600 });

const cookie = 'mailbox_key';
const cookieValue = new RegExp(`(?:^|; )${cookie}=(\\w+)`);
const yearSeconds = 365 * 24 * 60 * 60;

/**
 * Only for callers that the server found to be this machine itself: the links in here open accounts.
 * Behind a proxy everybody may look like that, so the mailbox has a key as well.
 */
export async function serveMailbox(
  database: Database,
  request: Request,
  key: string,
): Promise<Response> {
  const { pathname, searchParams } = new URL(request.url);
  const remembered = request.headers.get('cookie')?.match(cookieValue)?.[1] ?? null;
  if (!isSecret(searchParams.get('key'), key) && !isSecret(remembered, key)) {
    return new Response(page(lockedNotice), { status: 403, headers: pageHeaders });
  }
  const mails = await listMails(database);
  if (pathname.endsWith('.json')) return Response.json(mails, { headers });
  return new Response(page(mails.map(article).join('\n') || '<article>No mails yet.</article>'), {
    headers: {
      ...pageHeaders,
      'set-cookie': `${cookie}=${key}; Path=/mailbox; Max-Age=${yearSeconds}; HttpOnly; SameSite=Lax`,
    },
  });
}
