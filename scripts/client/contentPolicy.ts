import { createHash } from 'node:crypto';

/**
 * The page's own inline scripts may run, nothing that somebody slips in. Their hashes change with
 * every build, so the policy stands in the page itself, where no web server has to know them.
 */
export function withContentPolicy(html: string, mapHost: string): string {
  const scripts = [...html.matchAll(/<script(?![^>]*\ssrc=)[^>]*>([\s\S]*?)<\/script>/g)].map(
    ([, script = '']) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`,
  );
  const policy = [
    "default-src 'self'",
    ["script-src 'self'", ...scripts].join(' '),
    "style-src 'self' 'unsafe-inline'",
    "img-src 'self' data: blob: https:",
    "media-src 'self' data: blob: https:",
    "font-src 'self' data:",
    "connect-src 'self' https: wss:",
    "worker-src 'self' blob:",
    `frame-src 'self' blob: https://${mapHost}`,
    "object-src 'none'",
    "base-uri 'self'",
    "form-action 'self'",
  ].join('; ');
  // A policy in a page applies only to what comes after it, so it stands as early as possible.
  const charset = /<meta charset[^>]*>/;
  if (!charset.test(html)) throw new Error('The page has no place for its content policy');
  return html.replace(charset, `$&<meta http-equiv="Content-Security-Policy" content="${policy}">`);
}
