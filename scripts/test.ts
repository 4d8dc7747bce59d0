// Every check in one run: the unit tests, then the journeys in a real browser.

import { spawnSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { JSONReport, JSONReportSuite } from '@playwright/test/reporter';
import { needChromium } from './chromium.ts';

interface Counts {
  passed: number;
  failed: number;
  /** Passed, but only when tried again. */
  retried?: string[];
}

/**
 * Suites can hold further suites, so this calls itself on them and returns one flat list, with a
 * line such as `file:12 title` for each flaky spec.
 */
const retriedIn = ({ specs, suites = [] }: JSONReportSuite): string[] => [
  ...specs
    .filter(({ tests }) => tests.some(({ status }) => status === 'flaky'))
    .map(({ file, line, title }) => `${file}:${line} ${title}`),
  ...suites.flatMap(retriedIn),
];

/**
 * A new folder for each run, so that a report left by an earlier one can't be taken for this
 * one's.
 */
const folder = mkdtempSync(join(tmpdir(), 'corvelle-tests-'));
const env = { ...process.env, CHROMIUM_PATH: needChromium() };

/**
 * Runs a tool through `npx` with its output shown as usual, and takes the counts from the JSON
 * report it leaves in `folder`. The variable with the report's path is for Playwright; Vitest gets
 * the same path as an argument.
 */
function run(words: string[], report: string, read: (report: unknown) => Counts): Counts {
  const file = join(folder, report);
  const { status } = spawnSync('npx', words, {
    stdio: 'inherit',
    env: { ...env, PLAYWRIGHT_JSON_OUTPUT_NAME: file },
  });
  // If the tool ended before writing a report, reading or parsing throws, and that counts as one
  // failure instead of ending the whole run.
  try {
    const counts = read(JSON.parse(readFileSync(file, 'utf8')));
    // A runner can also fail on an error outside every test.
    return status === 0 || counts.failed > 0 ? counts : { ...counts, failed: 1 };
  } catch {
    return { passed: 0, failed: 1 };
  }
}

const unit = run(
  [
    'vitest',
    'run',
    '--reporter=default',
    '--reporter=json',
    `--outputFile.json=${join(folder, 'unit.json')}`,
  ],
  'unit.json',
  (report) => {
    const { numPassedTests, numFailedTests } = report as Record<string, number>;
    return { passed: numPassedTests ?? 0, failed: numFailedTests ?? 0 };
  },
);
console.log('Building the client, which takes a moment.');
const built =
  spawnSync('npm', ['run', 'build', '--silent'], { stdio: 'inherit', env }).status === 0;
/**
 * A failed build counts as one failed journey, so the unit tests' result is still printed and the
 * exit code is still 1.
 */
const journeys: Counts = built
  ? run(['playwright', 'test', '--reporter=list,json'], 'journeys.json', (report) => {
      // Flaky journeys passed in the end: 10 expected and 2 flaky ones give 12 passed, and the 2
      // are also listed by name.
      const { stats, suites } = report as JSONReport;
      return {
        passed: stats.expected + stats.flaky,
        failed: stats.unexpected,
        retried: suites.flatMap(retriedIn),
      };
    })
  : { passed: 0, failed: 1 };

// Both reports have been read by now. `process.exit` below ends the script at once, so the folder
// has to go before it.
rmSync(folder, { recursive: true });
const failed = unit.failed + journeys.failed;
console.log();
for (const journey of journeys.retried ?? []) console.log(`Passed only on a retry: ${journey}`);
console.log(`${unit.passed + journeys.passed} passed, ${failed} failed`);
process.exit(failed ? 1 : 0);
