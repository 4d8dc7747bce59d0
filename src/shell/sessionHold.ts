let isHeld = false;
let withheld: (() => void) | undefined;

/**
 * While the sign-in page opens a session, the shell must not answer with its gates and the dashboard:
 * the page still asks for the code, or loads the application again.
 */
export const holdSession = () => {
  isHeld = true;
};

export function releaseSession() {
  isHeld = false;
  const tell = withheld;
  withheld = undefined;
  tell?.();
}

/** Tells at once or after the hold; of several things withheld, only the last still counts. */
export function unlessHeld(tell: () => void) {
  if (isHeld) withheld = tell;
  else tell();
}
