import { spawnSync } from 'node:child_process';
import { expect, test } from 'vitest';

/** As `npm start` does, without building the client first. */
const start = `
  import('./scripts/settings.ts').then(async ({ settings, explain }) => {
    const { startServices } = await import('./services/server.ts');
    await startServices(settings).catch(explain);
  })`;

test.each([
  ['PROXIES', 'abc', /^PROXIES must be a number.*\n$/],
  ['SITE_URL', 'your.site', /^SITE_URL must look like.*\n$/],
  ['DATA_DIR', 'package.json', /^DATA_DIR must be a folder.*\n$/],
])('an impossible %s ends the start with one line', (name, value, line) => {
  const { stderr, status } = spawnSync('node', ['--import', 'tsx', '-e', start], {
    env: { ...process.env, [name]: value },
    encoding: 'utf8',
  });
  expect(stderr).toMatch(line);
  expect(status).toBe(1);
});
