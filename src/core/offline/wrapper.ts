import type { Answer } from './failures';
import { ensureIds, seenRowOf, type WriteRecord } from './operation';
import { OFFLINE_TABLES } from './tables';
import type { WriteRequest } from './writes';

type Run = (record: WriteRecord, request: WriteRequest) => Promise<Answer>;
type Members = Record<string, unknown>;

const WRITES = ['insert', 'update', 'delete'] as const;

/** Calls that say how the answer is handled, not which rows are meant. */
const ABOUT_THE_ANSWER = new Set([
  'throwOnError',
  'returns',
  'overrideTypes',
  'abortSignal',
  'retry',
  'setHeader',
]);

/** Lets `run` carry out the inserts, updates and deletes of `db.from(table)`, but no reads or upserts. */
export function wrapTable<Table extends object>(table: string, builder: Table, run: Run): Table {
  const members = builder as Members;
  // The query cache repeats failed reads already.
  members.retry = false;
  for (const method of WRITES) {
    const write = members[method] as (...args: unknown[]) => object;
    members[method] = (...args: unknown[]) => {
      const payload = args[0] as WriteRecord['payload'];
      const record: WriteRecord = {
        table,
        method,
        payload: method === 'delete' ? undefined : payload,
        filters: [],
        select: null,
        single: false,
        maybeSingle: false,
        seen: seenRowOf(payload),
      };
      // Before the first attempt, which may arrive although its answer is lost.
      if (OFFLINE_TABLES.has(table)) ensureIds(record);
      return follow(write.apply(builder, args), record, run);
    };
  }
  return builder;
}

/** Notes the calls that follow, such as `.eq('id', 1)`, until the request is awaited, which calls `run`. */
function follow(request: object, record: WriteRecord, run: Run): object {
  return new Proxy(request, {
    get(target, name) {
      if (name === 'then') {
        return (done?: (answer: Answer) => unknown, failed?: (reason: unknown) => unknown) =>
          run(record, target as WriteRequest).then(done, failed);
      }
      const member = Reflect.get(target, name, target);
      if (typeof member !== 'function') return member;
      return (...args: unknown[]) => {
        note(record, String(name), args);
        return follow(member.apply(target, args), record, run);
      };
    },
  });
}

function note(record: WriteRecord, method: string, args: unknown[]) {
  if (method === 'select') record.select = typeof args[0] === 'string' ? args[0] : '*';
  else if (method === 'single' || method === 'maybeSingle') record[method] = true;
  else if (!ABOUT_THE_ANSWER.has(method)) record.filters.push({ method, args });
}
