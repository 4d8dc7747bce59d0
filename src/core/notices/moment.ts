let last = 0;

/** The time in milliseconds, never the same twice: notices with equal ids would replace each other. */
export function uniqueMoment(): number {
  last = Math.max(Date.now(), last + 1);
  return last;
}
