import { must } from '@/core/data';
import { within } from '@/core/within';

const PATIENCE_MS = 2000;

/** A read before a write that can be queued. Without a prompt answer it gives null, and the cache decides. */
export const lookUp = <Result extends Awaited<Parameters<typeof must>[0]>>(request: {
  retry(enabled: boolean): PromiseLike<Result>;
}) => within(PATIENCE_MS, must(request.retry(false)));
