import { type Field, Reader, readField } from './reader.ts';

export interface Test {
  kind: 'test';
  isNegated: boolean;
  field: Field;
  operator: string;
  /** "any" or "all" of a list, or the language of a text search. */
  option: string | undefined;
  value: string;
}

export interface Group {
  kind: 'and' | 'or';
  isNegated: boolean;
  parts: Condition[];
}

export type Condition = Test | Group;

/** Inside a group, a comma or bracket ends the value unless quotes or brackets of its own hold it. */
function readValue(reader: Reader): string {
  const quoted = reader.quoted();
  if (quoted !== undefined) return quoted;
  return (
    reader.match(
      /\((?:"(?:[^"\\]|\\.)*"|[^)"])*\)|\{(?:"(?:[^"\\]|\\.)*"|[^}"])*\}|[^,)]*/sy,
    )?.[0] ?? ''
  );
}

function readTest(reader: Reader, field: Field, readRest: () => string): Test {
  const [, not, operator = '', option] =
    reader.match(/(not\.)?([a-z]+)(?:\(([\w ]+)\))?\./y) ?? reader.fail('expected an operator');
  return { kind: 'test', isNegated: Boolean(not), field, operator, option, value: readRest() };
}

function readCondition(reader: Reader): Condition {
  const group = reader.match(/(not\.)?(and|or)\(/y);
  if (group) {
    const kind = group[2] === 'or' ? 'or' : 'and';
    const parts = reader.list(')', () => readCondition(reader));
    return { kind, isNegated: Boolean(group[1]), parts };
  }
  const field = readField(reader);
  reader.expect('.');
  return readTest(reader, field, () => readValue(reader));
}

/** "or=(a.eq.1,b.eq.2)" */
export function parseGroup(kind: Group['kind'], isNegated: boolean, text: string): Group {
  const reader = new Reader(text, 'logic tree');
  reader.expect('(');
  const parts = reader.list(')', () => readCondition(reader));
  reader.end();
  return { kind, isNegated, parts };
}

/** "a=eq.1" */
export function parseTest(field: Field, text: string): Test {
  const reader = new Reader(text, 'filter');
  return readTest(reader, field, () => reader.rest());
}

/** The values of "in": each may stand in quotes. */
export function parseList(text: string): string[] {
  const reader = new Reader(text, 'filter');
  reader.expect('(');
  const values = reader.list(')', () => reader.quoted() ?? reader.match(/[^,)]*/y)?.[0] ?? '');
  reader.end();
  return values;
}
