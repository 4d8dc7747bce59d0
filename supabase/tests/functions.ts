import type { TestDatabase } from './database';
import type { Belonging } from './reach';

/** `attempt` answers a call with its result, or with null for a refusal, however often it is asked. */
const preparations = [
  `create function public.attempt(call text) returns text language plpgsql as $$
   declare
     answer text;
   begin
     execute call into answer;
     return answer;
   exception when others then
     return null;
   end $$`,
  'grant execute on function public.attempt to anon, authenticated',
  `create or replace function private.is_within_limit(asked text, most integer, period interval)
   returns boolean language sql return true`,
];

/** What a row holds that tells whose it is: its ids, addresses, words and times. */
const textsIn = (belongings: Belonging[]) =>
  belongings.flatMap(({ row }) => Object.values(row).filter((value) => typeof value === 'string'));

/**
 * The functions that bypass row-level security and, when called with anything that only the owner's rows hold,
 * tell more of them or change them.
 */
export async function functionsReaching(
  { sql, rehearse }: TestDatabase,
  belongings: Belonging[],
  callersOwn: Belonging[],
  caller: string | null,
): Promise<string[]> {
  const known = new Set(textsIn(callersOwn));
  const secrets = [...new Set(textsIn(belongings))].filter((text) => !known.has(text));
  function argumentOf(type: string): string {
    const columns = belongings.find(({ name }) => name === type)?.table.columns;
    if (columns) {
      return `row(${columns.map((column) => (column.type === 'uuid' ? '%1$L' : 'null'))})::${type}`;
    }
    if (type === 'uuid' || type === 'text') return '%1$L';
    return type === 'jsonb' ? `'[]'` : `'1'`;
  }
  const functions = await sql<{ name: string; types: string[] }>(
    `select proname as name, proargtypes::regtype[]::text[] as types from pg_proc
     where pronamespace = 'public'::regnamespace and prosecdef and prorettype <> 'trigger'::regtype
       and has_function_privilege($1, oid, 'execute') order by proname`,
    [caller ? 'authenticated' : 'anon'],
  );
  const untouched = belongings.map(
    ({ table }, place) =>
      `exists (select from ${table.name} stored where to_jsonb(stored) = $${place + 1}::text::jsonb)`,
  );
  const reaching: string[] = [];
  for (const { name, types } of functions) {
    const call = `select string_agg(answer::text, ',') from public.${name}(${types.map(argumentOf)}) answer`;
    await rehearse(async ({ sql, as }) => {
      for (const statement of preparations) await sql(statement);
      const answers = await as(caller)<{ given: string; answer: string | null }>(
        `select given, public.attempt(format($2, given)) as answer from unnest($1::text[]) given`,
        [secrets, call],
      );
      const tells = answers.some(({ given, answer }) =>
        secrets.some((secret) => secret !== given && answer?.includes(secret)),
      );
      const [rows] = await sql(
        `select ${untouched.join(' and ')} as untouched`,
        belongings.map(({ row }) => JSON.stringify(row)),
      );
      if (tells || !rows?.untouched) reaching.push(name);
    });
  }
  return reaching;
}
