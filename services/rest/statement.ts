import { RestError } from './errors.ts';

/**
 * Characters, in all patterns together. A long text is compared with each of them, and PostgreSQL
 * can't be interrupted meanwhile.
 */
const mostPatternLength = 200;

/** Collects the values of one SQL statement, which never become part of its text. */
export class Statement {
  readonly values: string[] = [];
  private aliases = 0;
  private patternLength = 0;

  value(value: string): string {
    return `$${this.values.push(value)}`;
  }

  /** A value that is looked for within texts or lists. */
  pattern(value: string): string {
    this.patternLength += value.length;
    if (this.patternLength <= mostPatternLength) return this.value(value);
    const message = `Patterns may have ${mostPatternLength} characters at most, all together`;
    throw new RestError(400, '54000', message);
  }

  alias(): string {
    return `t${this.aliases++}`;
  }
}

/** Only for names that come from the catalogue, and for the keys of answers. */
export const quote = (name: string) => `"${name.replaceAll('"', '""')}"`;

export const publicName = (name: string) => `public.${quote(name)}`;

/** A list in PostgreSQL's own notation; it converts the items to the type of the other side. */
export const arrayText = (items: string[]) =>
  `{${items.map((item) => `"${item.replace(/["\\]/g, '\\$&')}"`).join(',')}}`;
