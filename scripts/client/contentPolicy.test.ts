/*
 * Cuts the page at its first script tag, so the policy is found only if it stands before that; one
 * hash means the external script got none.
 */
import { expect, test } from 'vitest';
import { withContentPolicy } from './contentPolicy.ts';

test("a page's own inline script may run, others may not, and no script precedes the policy", () => {
  const page = '<meta charset="utf-8" /><script>start()</script><script src="/a.js"></script>';
  const [beforeScripts = ''] = withContentPolicy(page, 'maps.example').split('<script');
  expect(beforeScripts.match(/script-src [^;]*/)?.[0].split(' ')).toEqual([
    'script-src',
    "'self'",
    expect.stringMatching(/^'sha256-/),
  ]);
});
