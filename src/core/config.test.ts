/*
 * Checks that a trailing slash in the configured address isn't doubled when a path is appended.
 */
import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => vi.unstubAllEnvs());

test('an address set with a trailing slash takes paths like any other', async () => {
  vi.stubEnv('VITE_DATABASE_URL', 'https://db.example/');
  // The address is read while the modules load, so they must load anew after the change.
  vi.resetModules();
  const { databaseUrl } = await import('./data/database');
  expect(`${databaseUrl}/auth/v1/health`).toBe('https://db.example/auth/v1/health');
});
