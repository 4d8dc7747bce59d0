/*
 * Answers HTTP requests for tables and, under /rpc/, for functions, each with one main SQL
 * statement. The handler reads the body, prepares a Task from the cached catalogue, runs it as the
 * caller and checks the answer before the transaction ends; only then is the response built.
 * Whatever fails on the way goes to answerError. The catalogue is shared between calls and is read
 * again when a name isn't found in it.
 */
import { readJsonText } from '../http/messages.ts';
import type { Call, Database, Service, Sql } from '../types.ts';
import { type Catalogue, readCatalogue } from './catalogue.ts';
import { answerError, RestError } from './errors.ts';
import { createPlan } from './plan.ts';
import { type Preferences, readPreferences } from './prefer.ts';
import { type Answer, largestAnswer, readSql } from './read.ts';
import { callByQuerySql, callSql, findRoutine, resultTable, valueSql } from './routines.ts';
import { parseSelect } from './select.ts';
import { parseShapes } from './shape.ts';
import { Statement } from './statement.ts';
import { parseRows, writeSql } from './write.ts';

/** A request as one statement, and how its answer is sent. */
interface Task {
  text: string;
  /**
   * Holds the values that belong to the text, so the two must come from the same preparation.
   */
  statement: Statement;
  preferences: Preferences;
  offset: number;
  /**
   * The status if all goes well; a function's own choice or a partial answer may still replace it.
   */
  status: number;
}

const isReading = (method: string) => method === 'GET' || method === 'HEAD';

function prepareTable(catalogue: Catalogue, name: string, call: Call, body: string): Task {
  const { query, request } = call;
  const preferences = readPreferences(request.headers);
  const table = catalogue.tables.get(name);
  if (!table) {
    const message = `Could not find the table 'public.${name}' in the schema cache`;
    throw new RestError(404, 'PGRST205', message);
  }
  const { method } = request;
  const shapes = parseShapes(query);
  const plan = createPlan(catalogue, table, parseSelect(query.get('select') ?? '*'), shapes);
  const statement = new Statement();
  const task = { statement, preferences, offset: plan.shape.offset };
  if (isReading(method)) {
    return { ...task, text: readSql(statement, plan, preferences), status: 200 };
  }
  const { wantsRows, isSingle } = preferences;
  const text = writeSql(statement, plan, { method, query, body, preferences });
  const status = method === 'POST' ? 201 : wantsRows ? 200 : 204;
  // A write that returns no rows must not be held to "exactly one": checkAnswer would refuse it
  // whenever the reported row count isn't 1.
  return {
    ...task,
    text,
    status,
    preferences: { ...preferences, isSingle: isSingle && wantsRows },
  };
}

function prepareRoutine(catalogue: Catalogue, name: string, call: Call, body: string): Task {
  const { query, request } = call;
  const isGet = isReading(request.method);
  const preferences = readPreferences(request.headers);
  const statement = new Statement();
  // The names given help to choose among overloaded functions. For a POST they are the keys of the
  // body's first row, and an empty body counts as a call without arguments.
  const given = isGet ? [...query.keys()] : Object.keys(parseRows(body || '{}')[0] ?? {});
  const routine = findRoutine(catalogue, name, given, isGet);
  const source = isGet
    ? callByQuerySql(statement, routine, query)
    : callSql(statement, routine, given, body);
  const task = { statement, preferences, offset: 0, status: routine.result === 'void' ? 204 : 200 };
  if (routine.result !== 'row') return { ...task, text: `${source} ${valueSql(routine)}` };
  // On a GET, arguments and filters share the query string. With a parameter "city",
  // ?city=Oslo&age=gt.3 leaves only "age" to be parsed as a filter. On a POST the arguments are in
  // the body, so the whole query goes to the shapes.
  const isParameter = (key: string) => isGet && routine.parameters.some((one) => one.name === key);
  const shapes = parseShapes([...query].filter(([key]) => !isParameter(key)));
  const items = parseSelect(query.get('select') ?? '*');
  const plan = createPlan(catalogue, resultTable(catalogue, routine), items, shapes);
  // A function that doesn't return a set answers with one object, whatever the caller accepts.
  const form = { ...preferences, isSingle: preferences.isSingle || !routine.isSet };
  const text = `${source} ${readSql(statement, plan, form, 'result')}`;
  return { ...task, text, offset: plan.shape.offset, preferences: form };
}

function prepare(catalogue: Catalogue, call: Call, body: string): Task {
  const [, routine] = call.path.match(/^\/rpc\/(.+)$/) ?? [];
  const { method } = call.request;
  const methods = routine ? ['GET', 'HEAD', 'POST'] : ['GET', 'HEAD', 'POST', 'PATCH', 'DELETE'];
  if (!methods.includes(method)) {
    throw new RestError(405, 'PGRST117', `Unsupported HTTP method: ${method}`);
  }
  return routine
    ? prepareRoutine(catalogue, routine, call, body)
    : prepareTable(catalogue, call.path.slice(1), call, body);
}

/** Thrown inside the transaction, so that a write whose answer is refused is undone. */
function checkAnswer({ preferences, offset }: Task, { rows, total, isTooLarge }: Answer): void {
  // Comes first because the body is missing in this case, whatever the other checks would say.
  if (isTooLarge) {
    const message = `The answer would be larger than ${largestAnswer} bytes`;
    throw new RestError(400, '54000', message, null, 'Ask for fewer rows or columns.');
  }
  // No row at all is refused just like several.
  if (preferences.isSingle && rows !== 1) {
    const message = 'Cannot coerce the result to a single JSON object';
    throw new RestError(406, 'PGRST116', message, `The result contains ${rows} rows`);
  }
  // An offset equal to the total passes and gives an empty list.
  if (preferences.isCounted && total !== null && offset > total) {
    const detail = `An offset of ${offset} was requested, but there are only ${total} rows.`;
    throw new RestError(416, 'PGRST103', 'Requested range not satisfiable', detail);
  }
}

function toResponse(task: Task, { body, rows, total }: Answer, method: string): Response {
  const { offset, preferences } = task;
  const isCounted = preferences.isCounted && total !== null;
  const range = rows ? `${offset}-${offset + rows - 1}` : '*';
  const headers = {
    'content-type': 'application/json; charset=utf-8',
    'content-range': `${range}/${isCounted ? total : '*'}`,
  };
  const isPart = isReading(method) && isCounted && rows < total;
  const status = task.status === 200 && isPart ? 206 : task.status;
  // The Response constructor throws when a 204 is given a body.
  return new Response(method === 'HEAD' || status === 204 ? null : body, { status, headers });
}

/** Names that are missing from what we know of the database, which may have changed since. */
const isLookupError = (error: unknown) =>
  error instanceof RestError && /^(PGRST20[0245]|42703)$/.test(error.code);

/**
 * As on the hosted platform, functions and triggers know the headers of their call. A function may choose
 * the answer's status: a refusal by status keeps what it wrote, where an exception would undo it.
 */
const setHeaders = `select set_config('request.headers', $1, true)`;
/**
 * The second argument makes an unset name give null instead of an error.
 */
const readStatus = `select current_setting('response.status', true) as status`;

/** On the hosted platform its edge writes this one; here it could only be the caller's own claim. */
const headersOf = ({ headers }: Request) =>
  JSON.stringify(Object.fromEntries([...headers].filter(([name]) => name !== 'cf-connecting-ip')));

export function createRest(database: Database): Service {
  // Filled by the first call and then kept for all later ones.
  let known: Catalogue | undefined;

  async function prepareCall(call: Call, body: string): Promise<Task> {
    known ??= await readCatalogue(database);
    try {
      return prepare(known, call, body);
    } catch (error) {
      if (!isLookupError(error)) throw error;
      // Tried just once more; a name that is still missing goes to the caller as an error.
      // Preparing again starts with a new Statement, so no values of the failed attempt remain.
      known = await readCatalogue(database);
      return prepare(known, call, body);
    }
  }

  return async (call) => {
    const { request, claims } = call;
    try {
      const body = await readJsonText(request);
      const task = await prepareCall(call, body);
      const isCall = call.path.startsWith('/rpc/');
      const run = async (sql: Sql) => {
        // Must precede the main statement, whose functions and triggers read the setting. Plain
        // table reads are spared the extra query.
        if (isCall || !isReading(request.method)) await sql(setHeaders, [headersOf(request)]);
        // Nothing of it is to be undone when the answer turns out not to be the wanted one.
        const isLast = !isCall && (isReading(request.method) || !task.preferences.wantsRows);
        const [found] = await sql<Answer>(task.text, task.statement.values, isLast);
        const given = found ?? { body: null, rows: 0, total: null };
        checkAnswer(task, given);
        const [wish] = isCall ? await sql<{ status: string | null }>(readStatus) : [];
        // Null and an empty string become 0 and other text NaN, so each of them leaves the task's
        // own status in place.
        return { answer: given, status: Number(wish?.status) || task.status };
      };
      const { answer, status } = await database.asCaller(claims, run, body.length);
      return toResponse({ ...task, status }, answer, request.method);
    } catch (error) {
      return answerError(error, claims);
    }
  };
}
