import { useEffect, useRef } from 'react';

/** Close actions of the dialogs that are open now. */
const open = new Set<() => void>();
/** How many history entries this file has added for open dialogs. */
let entries = 0;
/** Calls of `history.back()` made here whose `popstate` event hasn't arrived yet. */
let ownSteps = 0;

const onModalEntry = () => window.history.state?.modalOpen === true;

function onStep() {
  if (ownSteps > 0) {
    ownSteps--;
    return;
  }
  entries = Math.max(entries - 1, 0);
  for (const close of [...open]) close();
  // A dialog that asks before it closes has lost its entry.
  setTimeout(addEntries);
}

function addEntries() {
  while (entries < open.size) {
    window.history.pushState({ modalOpen: true }, '');
    entries++;
  }
}

/**
 * Takes off the entries of dialogs that have closed. A moment later than the closing, so that a dialog which
 * takes another's place takes over its entry instead of losing its own to the step back. Whoever has gone on
 * to another page stays there.
 */
function tidy() {
  const surplus = entries - open.size;
  if (surplus <= 0) return;
  entries = open.size;
  if (!onModalEntry()) return;
  ownSteps++;
  try {
    window.history.go(-surplus);
  } catch {
    ownSteps--;
  }
}

/** The device's or browser's Back closes the dialog instead of leaving the page. */
export function useModalBackHandler(isOpen: boolean, onClose: () => void) {
  const latest = useRef(onClose);
  useEffect(() => {
    latest.current = onClose;
  });

  useEffect(() => {
    if (!isOpen) return;
    const close = () => latest.current();
    open.add(close);
    window.addEventListener('popstate', onStep);
    addEntries();
    return () => {
      open.delete(close);
      setTimeout(tidy);
    };
  }, [isOpen]);
}
