import type { Locator, Page } from '@playwright/test';
import type { TestServices, TestUser } from '../services/testing.ts';

export interface BenchRow {
  name: string;
  path: string;
  /** Visible only once the page shows its data. */
  content: (page: Page) => Locator;
  /** Taps and real key presses (`pressSequentially`, not `fill`); the slowest is reported. */
  interact?: (page: Page) => Promise<void>;
  /** Opens the page as an owner instead of as the heavy account. */
  staff?: boolean;
}

interface Seeding {
  /** The heavy account, which all modules share. */
  user: TestUser;
  /** One statement, past row-level security. */
  sql: (text: string, values?: unknown[]) => Promise<Record<string, unknown>[]>;
  services: TestServices;
}

/** The default export of a `NAME.bench.ts`; `npm run bench:pages` finds it. */
export interface Bench {
  /** Added to the heavy account's, for example to skip a first run. */
  preferences?: Record<string, unknown>;
  seed?: (seeding: Seeding) => Promise<unknown>;
  /** Has every other bench seed its data too, even when this one runs alone. */
  needsAllData?: boolean;
  rows: BenchRow[];
}
