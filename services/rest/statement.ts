/** Collects the values of one SQL statement, which never become part of its text. */
export class Statement {
  readonly values: string[] = [];
  private aliases = 0;

  value(value: string): string {
    return `$${this.values.push(value)}`;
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
