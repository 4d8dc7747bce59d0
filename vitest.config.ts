import { defineConfig, mergeConfig } from 'vitest/config';
import base from './vite.config.ts';

const files = (folder: string) => `${folder}/**/*.test.{ts,tsx}`;

// A test of components, or of anything that needs a page, begins with `// @vitest-environment jsdom`.
export default mergeConfig(
  base,
  defineConfig({
    test: {
      include: ['src', 'services', 'supabase/tests', 'scripts'].map(files),
      environment: 'node',
      // A database of its own takes a suite seconds to open, and many more on a busy machine.
      hookTimeout: 60_000,
      // Many tests talk to a real database, beside other suites that do the same.
      testTimeout: 30_000,
      expect: { poll: { timeout: 10_000 } },
      setupFiles: 'src/core/testing/setup.ts',
      restoreMocks: true,
      unstubGlobals: true,
    },
  }),
);
