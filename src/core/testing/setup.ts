import { readFileSync } from 'node:fs';
import { expect } from 'vitest';
import { WebSocket } from 'ws';

// The database client needs a WebSocket as soon as it is loaded. Node has one from version 22 on.
globalThis.WebSocket ??= WebSocket as unknown as typeof globalThis.WebSocket;

// The client reads the page's address when it is imported, so the services have to start before a test's
// own imports, in whatever order those are sorted.
const { testPath } = expect.getState();
if (testPath && /testing\/services'/.test(readFileSync(testPath, 'utf8')))
  await import('./services');
