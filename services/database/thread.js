// Before the rest, because whatever is imported after "register" takes several times as long.
import '@electric-sql/pglite';
import '@electric-sql/pglite/contrib/pgcrypto';
// Node 20 reads TypeScript in a new thread only once the thread itself has been taught to.
import { register } from 'tsx/esm/api';

register();
await import('./worker.ts');
