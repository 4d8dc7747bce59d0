// Builds the client into dist/.

import { build } from 'vite';
import { buildWorkers } from './build-workers.ts';

await build();
await buildWorkers();
