import { RestError } from './errors.ts';

/** How deep lists and conditions may be nested: far below what PostgreSQL's stack takes. */
const maxDepth = 12;

/** Reads one of the interface's own little languages, from left to right. */
export class Reader {
  private at = 0;
  private depth = 0;

  constructor(
    readonly text: string,
    private readonly what: string,
  ) {}

  get isDone(): boolean {
    return this.at >= this.text.length;
  }

  sees(word: string): boolean {
    return this.text.startsWith(word, this.at);
  }

  take(word: string): boolean {
    const found = this.sees(word);
    if (found) this.at += word.length;
    return found;
  }

  expect(word: string): void {
    if (!this.take(word)) this.fail(`expected "${word}"`);
  }

  /** The pattern must be sticky. */
  match(pattern: RegExp): RegExpExecArray | undefined {
    pattern.lastIndex = this.at;
    const found = pattern.exec(this.text) ?? undefined;
    if (found) this.at += found[0].length;
    return found;
  }

  rest(): string {
    const rest = this.text.slice(this.at);
    this.at = this.text.length;
    return rest;
  }

  /** Text in double quotes, in which a backslash protects the next character. */
  quoted(): string | undefined {
    return this.match(/"((?:[^"\\]|\\.)*)"/sy)?.[1]?.replace(/\\(.)/gs, '$1');
  }

  name(): string {
    const name = this.quoted() ?? this.match(/(?:[\p{L}\p{N}_$ ]|-(?!>))+/uy)?.[0].trim();
    return name || this.fail('expected a name');
  }

  /** Items with commas between them, up to the closing bracket. */
  list<Item>(close: string, readItem: () => Item): Item[] {
    if (this.take(close)) return [];
    if (++this.depth > maxDepth) this.fail('nested too deeply');
    const items = [readItem()];
    while (this.take(',')) items.push(readItem());
    this.expect(close);
    this.depth--;
    return items;
  }

  end(): void {
    if (!this.isDone) this.fail(`unexpected "${this.text[this.at]}"`);
  }

  fail(reason: string): never {
    const detail = `${reason} at character ${this.at + 1}`;
    throw new RestError(400, 'PGRST100', `"failed to parse ${this.what} (${this.text})"`, detail);
  }
}

export interface Field {
  name: string;
  /** Steps into a JSON document. */
  path: { asText: boolean; key: string }[];
}

export function readField(reader: Reader): Field {
  const field: Field = { name: reader.name(), path: [] };
  for (let arrow = reader.match(/->>?/y); arrow; arrow = reader.match(/->>?/y)) {
    field.path.push({ asText: arrow[0] === '->>', key: reader.name() });
  }
  return field;
}
