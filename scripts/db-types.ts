// Builds the database from the migrations and writes what it looks like now: the row types of the
// database client, and `supabase/schema.sql` for people to read.
// With --check it only tells whether the written files still fit.

import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { PGlite } from '@electric-sql/pglite';
import { pgcrypto } from '@electric-sql/pglite/contrib/pgcrypto';
import {
  type Column,
  type Enumeration,
  type Relation,
  type Routine,
  readCatalogue,
} from './db-catalogue.ts';
import { readSchema } from './db-schema.ts';

const root = new URL('../', import.meta.url);
const migrations = new URL('supabase/migrations/', root);

const plainTypes: Record<string, string> = {
  int2: 'number',
  int4: 'number',
  int8: 'number',
  float4: 'number',
  float8: 'number',
  numeric: 'number',
  bool: 'boolean',
  json: 'Json',
  jsonb: 'Json',
  record: 'Record<string, unknown>',
  void: 'undefined',
};

function printTypes(relations: Relation[], routines: Routine[], enums: Enumeration[]): string {
  const groups = { table: 'Tables', view: 'Views', composite: 'CompositeTypes' };
  const ownTypes = new Map([
    ...enums.map(({ name }) => [name, `Database['public']['Enums']['${name}']`] as const),
    ...relations.map(({ name, kind }) => {
      const row = `Database['public']['${groups[kind]}']['${name}']`;
      return [name, kind === 'composite' ? row : `${row}['Row']`] as const;
    }),
  ]);
  /** PostgreSQL names the list of a type after it, with "_" in front; other types travel as text. */
  const typeOf = (name: string): string =>
    name.startsWith('_')
      ? `${typeOf(name.slice(1))}[]`
      : (ownTypes.get(name) ?? plainTypes[name] ?? 'string');

  const block = (head: string, lines: string[]) =>
    lines.length ? [`${head}: {`, ...lines.map((line) => `  ${line}`), '};'] : [`${head}: {};`];
  const field = ({ name, type, nullable }: Column, mark = '') =>
    `${name}${mark}: ${typeOf(type)}${nullable ? ' | null' : ''};`;

  const printRelation = ({ name, kind, columns, foreignKeys }: Relation): string[] => {
    if (kind === 'composite')
      return block(
        name,
        columns.map((column) => field(column)),
      );
    const keys = foreignKeys.flatMap((key) => [
      '  {',
      `    foreignKeyName: '${key.name}';`,
      `    columns: ${JSON.stringify(key.columns)};`,
      `    isOneToOne: ${key.unique};`,
      `    referencedRelation: '${key.target}';`,
      `    referencedColumns: ${JSON.stringify(key.targetColumns)};`,
      '  },',
    ]);
    const writes = [
      ...block(
        'Insert',
        columns.map((column) => field(column, column.optional ? '?' : '')),
      ),
      ...block(
        'Update',
        columns.map((column) => field(column, '?')),
      ),
    ];
    return block(name, [
      ...block(
        'Row',
        columns.map((column) => field(column)),
      ),
      ...(kind === 'table' ? writes : []),
      ...(keys.length ? ['Relationships: [', ...keys, '];'] : ['Relationships: [];']),
    ]);
  };

  const isTable = (name: string) =>
    relations.some((relation) => relation.name === name && relation.kind === 'table');
  /** A function from one table's row to another's can be selected like a foreign key's row. */
  const relationship = ({ inputs, returns, returnsSet, returnsOne }: Routine): string => {
    const [from] = inputs;
    return from && inputs.length === 1 && isTable(from.type) && isTable(returns)
      ? `; SetofOptions: { from: '${from.type}'; to: '${returns}'; isOneToOne: ${returnsOne}; isSetofReturn: ${returnsSet} }`
      : '';
  };
  const printRoutine = (routine: Routine): string => {
    const { inputs, outputs, returns, returnsSet } = routine;
    const names = inputs.map(
      ({ name, type, optional }) => `${name}${optional ? '?' : ''}: ${typeOf(type)}`,
    );
    const row = outputs.length
      ? `{ ${outputs.map(({ name, type }) => `${name}: ${typeOf(type)}`).join('; ')} }`
      : typeOf(returns);
    const args = names.length ? `{ ${names.join('; ')} }` : 'never';
    return `{ Args: ${args}; Returns: ${row}${returnsSet ? '[]' : ''}${relationship(routine)} }`;
  };
  const routinesByName = new Map<string, string[]>();
  for (const routine of routines) {
    const forms = routinesByName.get(routine.name) ?? [];
    routinesByName.set(routine.name, [...forms, printRoutine(routine)]);
  }

  const of = (kind: Relation['kind']) =>
    relations.filter((relation) => relation.kind === kind).flatMap(printRelation);
  return [
    '// Written by `npm run db:types` from the migrations.',
    '',
    'export type Json = string | number | boolean | null | { [key: string]: Json | undefined } | Json[];',
    '',
    'export type Database = {',
    ...block('public', [
      ...block('Tables', of('table')),
      ...block('Views', of('view')),
      ...block(
        'Functions',
        [...routinesByName].map(([name, forms]) => `${name}: ${forms.join(' | ')};`),
      ),
      ...block(
        'Enums',
        enums.map(
          ({ name, values }) =>
            `${name}: ${values.map((value) => JSON.stringify(value)).join(' | ')};`,
        ),
      ),
      ...block('CompositeTypes', of('composite')),
    ]).map((line) => `  ${line}`),
    '};',
    '',
    "type Tables = Database['public']['Tables'];",
    "export type Row<Name extends keyof Tables> = Tables[Name]['Row'];",
    "export type Insert<Name extends keyof Tables> = Tables[Name]['Insert'];",
    "export type Update<Name extends keyof Tables> = Tables[Name]['Update'];",
    '',
  ].join('\n');
}

async function readMigrations(): Promise<Record<string, string>> {
  const database = await PGlite.create({ extensions: { pgcrypto } });
  await database.exec(readFileSync(new URL('services/database/platform.sql', root), 'utf8'));
  for (const name of readdirSync(migrations).sort()) {
    await database.exec(readFileSync(new URL(name, migrations), 'utf8'));
  }
  const { relations, routines, enums } = await readCatalogue(database);
  const schema = await readSchema(database);
  await database.close();
  return {
    'src/core/data/database.types.ts': printTypes(relations, routines, enums),
    'supabase/schema.sql': schema,
  };
}

for (const [name, text] of Object.entries(await readMigrations())) {
  const file = new URL(name, root);
  if (!process.argv.includes('--check')) {
    writeFileSync(file, text);
  } else if (!existsSync(file) || readFileSync(file, 'utf8') !== text) {
    console.error(`${name} is older than the migrations: run \`npm run db:types\`.`);
    process.exitCode = 1;
  }
}
