let isHeld = false;
let withheld: (() => void) | undefined;

/**
 * Keeps a new session from `useSession` until `releaseSession`. Otherwise a gate or the dashboard would replace the
 * sign-in page while that still asks for the code, or is about to load the application again.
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

/** Calls `tell` now, or if the session is held, on its release. Only the last `tell` is called then. */
export function unlessHeld(tell: () => void) {
  if (isHeld) withheld = tell;
  else tell();
}
