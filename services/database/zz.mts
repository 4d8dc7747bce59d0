/*
 * Logs an awaited number, `workerData`, the type of `openPostgres` and its own URL.
 */
import { workerData } from 'node:worker_threads';
import { openPostgres } from '/work/main/services/database/snapshot.ts';

const x: number = await Promise.resolve(5);
console.log('in worker', x, workerData, typeof openPostgres, import.meta.url);
