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

/** Calls `tell` now, or after the hold. If several calls are held back, only the last one is made. */
export function unlessHeld(tell: () => void) {
  if (isHeld) withheld = tell;
  else tell();
}
