// Node 20 reads TypeScript in a new thread only once the thread itself has been taught to.
import { register } from 'tsx/esm/api';

register();
await import('./worker.ts');
