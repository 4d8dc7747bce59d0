import type { Row } from './operation';

type Kind = 'insert' | 'update' | 'delete';

export interface Entry {
  row: string;
  kind: Kind;
  value: number;
  page: unknown;
  /** What the user was told; a write without an answer may or may not have arrived. */
  told: 'nothing' | 'saved' | 'not saved';
  /** The row has reached the lists of the other pages. */
  isKnown: boolean;
}

/** All that the users of a history entered, and what they were told about it. */
export class Ledger {
  readonly owners = new Map<string, string>();
  readonly #entries: Entry[] = [];

  begin(entry: Omit<Entry, 'told' | 'isKnown'>): Entry {
    const begun: Entry = { ...entry, told: 'nothing', isKnown: false };
    this.#entries.push(begun);
    return begun;
  }

  isLater = (one: Entry, than: Entry) => this.#entries.indexOf(one) > this.#entries.indexOf(than);

  /** What another device wrote last into a column that this one never changes. */
  readonly notes = new Map<string, string>();

  /** Rows that a person would see in this page and could change. */
  editable(owner: string, page: unknown): string[] {
    return [...this.owners.keys()].filter((row) => {
      const entries = this.#of(row);
      const isSettled = entries.every((entry) =>
        entry.page === page ? entry.told !== 'nothing' || entry.kind === 'update' : entry.isKnown,
      );
      return this.owners.get(row) === owner && isSettled && !this.#outcomes(row).has(undefined);
    });
  }

  /** The choice to merge a row drops its queued deletion, so the row may stay. */
  mayKeep(row: string) {
    for (const entry of this.#of(row)) if (entry.kind === 'delete') entry.told = 'nothing';
  }

  /** Every difference between what was said and what the server holds. */
  faults(rows: Row[]): string[] {
    return [...this.owners].flatMap(([row, owner]) => {
      const stored = rows.filter(({ name }) => name === row);
      const value = stored[0]?.value as number | undefined;
      const allowed = this.#outcomes(row);
      if (stored.length > 1) return [`${row} is there ${stored.length} times`];
      if (stored[0] && stored[0].user_id !== owner) return [`${row} has another owner`];
      if (stored[0] && stored[0].note !== this.notes.get(row)) return [`${row} lost its note`];
      return allowed.has(value) ? [] : [`${row} is ${value}, told ${[...allowed].join(' or ')}`];
    });
  }

  #of = (row: string) => this.#entries.filter((entry) => entry.row === row);

  #outcomes(row: string): Set<number | undefined> {
    let outcomes = new Set<number | undefined>([undefined]);
    for (const { kind, value, told } of this.#of(row)) {
      if (told === 'not saved') continue;
      const after = [...outcomes].map((present) => {
        if (kind === 'delete') return undefined;
        return kind === 'update' && present === undefined ? undefined : value;
      });
      outcomes = new Set(told === 'saved' ? after : [...outcomes, ...after]);
    }
    return outcomes;
  }
}
