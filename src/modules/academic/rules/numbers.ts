/** A typed number, with a decimal point or comma; NaN for anything else, the empty text included. */
export const readNumber = (text: string) =>
  /^\s*-?(\d+[.,]?\d*|[.,]\d+)\s*$/.test(text) ? Number(text.replace(',', '.')) : Number.NaN;

/** Rounded far below anything shown, so that 33.3 + 33.3 + 33.4 is 100. */
export const tidy = (value: number) => Math.round(value * 1e6) / 1e6;

export const sum = <Item>(items: readonly Item[], amountOf: (item: Item) => number | null) =>
  tidy(items.reduce((total, item) => total + (amountOf(item) || 0), 0));

/** Halves go up as on paper: `toFixed` alone turns 2.95 into 3.0 but 4.35 into 4.3. */
export const fixed = (value: number, decimals: number) =>
  (Math.round(tidy(value * 10 ** decimals)) / 10 ** decimals).toFixed(decimals);

/** As it is shown: 16.67 for a sixth. What is more than 100 is judged by this, too. */
export const percentage = (value: number) => Number(fixed(value, 2));
