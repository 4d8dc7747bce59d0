import { parentPort, workerData } from 'node:worker_threads';
import type { Results } from '@electric-sql/pglite';
import { collectChanges } from './changes.ts';
import type { Batch, Report } from './engine.ts';
import { openStore } from './store.ts';
import { createTimedRunner } from './timeouts.ts';

const port = parentPort;
if (!port) throw new Error('This file runs as a worker.');
const report = (message: Report) => port.postMessage(message);

const postgres = await openStore(workerData as string | undefined);
postgres.onNotification(
  collectChanges((changes) => report({ kind: 'changes', changes: JSON.stringify(changes) })),
);

// What is in memory only would be lost with the thread.
const runTimed = createTimedRunner(postgres, workerData ? 2000 : Number.POSITIVE_INFINITY);

/** Errors lose everything but their text on the way between threads. */
function describe(error: unknown): Report {
  const { message, code, severity, detail, hint } = error as Record<string, string | undefined>;
  return { kind: 'error', message: message ?? '', fields: { code, severity, detail, hint } };
}

async function follow(batch: Batch): Promise<Report> {
  let rows: unknown[] = [];
  let last: Results | undefined;
  for (const { text, values, deadline } of batch) {
    // Without values there is nothing to prepare, which saves most of the steps.
    last = values
      ? await runTimed(deadline, () => postgres.query(text, values))
      : (await postgres.exec(text)).at(-1);
    if (values && last) rows = last.rows;
  }
  return { kind: 'result', rows, command: last?.command };
}

port.on('message', async (batch: Batch | 'close') => {
  if (batch === 'close') {
    await postgres.close();
    port.close();
    return;
  }
  try {
    report(await follow(batch));
  } catch (error) {
    // Also for a result nested too deeply to be sent.
    report(describe(error));
  }
});
report({ kind: 'ready' });
