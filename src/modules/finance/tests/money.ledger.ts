import { addDays } from '@/core/dates';

interface Entry {
  account: string;
  /** Below 0 for what left the account. */
  cents: bigint;
}

interface Rule extends Entry {
  /** Days from one occurrence to the next. */
  every: number;
  next: Date;
}

const RATE_DECIMALS = 5;

const divideDown = (over: bigint, under: bigint) =>
  over / under - (over % under !== 0n && over < 0n ? 1n : 0n);

/** Halves go upwards. */
const divide = (over: bigint, under: bigint) => divideDown(2n * over + under, 2n * under);

export function convert(cents: bigint, rate: number): bigint {
  const under = 10n ** BigInt(RATE_DECIMALS);
  return divide(cents * BigInt(Math.round(rate * Number(under))), under);
}

const sizeOf = ({ cents }: Entry) => (cents < 0n ? -cents : cents);

/** What every account must hold, counted in whole cents and without the code under test. */
export class Ledger {
  /** Opening balances by the accounts' names. */
  readonly accounts = new Map<string, bigint>();
  readonly entries = new Map<string, Entry>();
  readonly rules = new Map<string, Rule>();
  #named = 0;

  nextName = () => `Cuenta ${++this.#named}`;

  /** The id of one of the transactions that were entered one by one. */
  rowAt(index: number): string | undefined {
    const ids = [...this.entries.keys()].filter((key) => !key.includes(' '));
    return ids[index % ids.length];
  }

  /** Changes one side of a transfer, and the other one if both were the same amount of one currency. */
  changeSide(key: string, otherKey: string, cents: bigint, isOneCurrency: boolean) {
    const [side, other] = [this.entries.get(key), this.entries.get(otherKey)];
    if (!side || !other) throw new Error('The transfer isn’t in the ledger');
    const follows = isOneCurrency && sizeOf(side) === sizeOf(other);
    for (const entry of follows ? [side, other] : [side]) {
      entry.cents = entry.cents < 0n ? -cents : cents;
    }
  }

  /** Everything due up to a day, at most 24 times a rule. */
  run(today: Date) {
    for (const [id, rule] of this.rules) {
      for (let count = 0; count < 24 && rule.next <= today; count++) {
        const { account, cents } = rule;
        this.entries.set(`${id} ${rule.next.getTime()}`, { account, cents });
        rule.next = addDays(rule.next, rule.every);
      }
    }
  }

  convert(account: string, rate: number) {
    this.accounts.set(account, convert(this.accounts.get(account) ?? 0n, rate));
    for (const entry of [...this.entries.values(), ...this.rules.values()]) {
      if (entry.account !== account) continue;
      // An amount is stored without the sign that its kind gives it.
      const { cents } = entry;
      entry.cents = cents < 0n ? -convert(-cents, rate) : convert(cents, rate);
    }
  }

  /** What a backup holds. Calling the result restores it: the rules of its accounts stay. */
  backUp(): () => void {
    const [accounts, entries] = structuredClone([this.accounts, this.entries] as const);
    return () => {
      this.accounts.clear();
      this.entries.clear();
      for (const [name, cents] of accounts) this.accounts.set(name, cents);
      for (const [id, entry] of entries) this.entries.set(id, entry);
    };
  }

  /** Undoes a conversion by `rate` in the amounts of an account's rules. */
  convertRulesBack(account: string, rate: number) {
    const over = BigInt(Math.round(rate * 10 ** RATE_DECIMALS));
    for (const rule of this.rules.values()) {
      if (rule.account !== account) continue;
      const sign = rule.cents < 0n ? -1n : 1n;
      const scaled = sign * rule.cents * 10n ** BigInt(RATE_DECIMALS);
      rule.cents = sign * divideDown(2n * scaled + over, 2n * over);
    }
  }

  get balances(): Record<string, number> {
    const sums = new Map(this.accounts);
    for (const { account, cents } of this.entries.values()) {
      const sum = sums.get(account);
      if (sum !== undefined) sums.set(account, sum + cents);
    }
    return Object.fromEntries([...sums].map(([name, cents]) => [name, Number(cents) / 100]));
  }

  /** The largest single amount, in cents. */
  get largest(): number {
    const entries = [...this.entries.values()].map(({ cents }) => Math.abs(Number(cents)));
    return Math.max(
      ...entries,
      ...[...this.accounts.values()].map((cents) => Math.abs(Number(cents))),
    );
  }
}
