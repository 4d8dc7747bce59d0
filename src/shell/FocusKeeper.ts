import { useEffect } from 'react';
import { stopsIn, surroundingsOf } from '@/ui/dialog/stack';

const LOOK_EVERY_MS = 100;
/** A write may take several seconds until its row goes. */
const LOOKS = 100;

/** In looks: a page that knows a better place goes first, and a disabled control is mostly enabled again soon. */
const patienceFor = (control: Element) => (control.isConnected ? 10 : 2);

/** A field that can still be typed into was left on purpose, as with the "Done" of a phone's keyboard. */
const LEFT_FIELD = 'input:enabled, textarea:enabled';

function keepFocus() {
  let last: { control: HTMLElement; around: Element[] } | undefined;
  /** Has the focus while the last control is disabled. */
  let standIn: Element | undefined;
  let path = '';
  let timer: ReturnType<typeof setInterval> | undefined;
  const stop = () => {
    clearInterval(timer);
    document.removeEventListener('focusin', remember);
  };

  /** False when the last control has lost the focus to nothing. */
  function remember() {
    const focused = document.activeElement;
    if (!focused || focused === document.body || focused === standIn) return false;
    last = { control: focused as HTMLElement, around: surroundingsOf(focused) };
    standIn = undefined;
    return true;
  }

  function giveBack({ control, around }: NonNullable<typeof last>) {
    if (control.isConnected && (control.ariaBusy === 'true' || control.matches(LEFT_FIELD))) return;
    for (const element of [control, ...stopsIn(around)]) {
      element.focus({ preventScroll: true });
      if (document.activeElement !== element) continue;
      standIn = control.isConnected ? element : undefined;
      return;
    }
  }

  function start() {
    stop();
    standIn = undefined;
    last = undefined;
    path = location.pathname;
    remember();
  }

  /** Not before the key is up: held down, it would go on to press whatever takes the focus. */
  function follow() {
    stop();
    let looks = 0;
    let lost = 0;
    // A closing dialog may give the focus to a button that goes a moment later.
    document.addEventListener('focusin', remember);
    timer = setInterval(() => {
      if (++looks > LOOKS || location.pathname !== path) return stop();
      lost = remember() ? 0 : lost + 1;
      if (last && lost >= patienceFor(last.control)) giveBack(last);
    }, LOOK_EVERY_MS);
  }

  return { start, follow, stop };
}

const isPress = ({ key }: KeyboardEvent) => key === 'Enter' || key === ' ';

/**
 * The browser drops the focus when the control that has it is disabled or removed, as the button of a deleted
 * row is. After a press by keyboard, what stands around it takes the focus.
 */
export function FocusKeeper() {
  useEffect(() => {
    const { start, follow, stop } = keepFocus();
    const listeners = new AbortController();
    const options = { capture: true, signal: listeners.signal };
    document.addEventListener('keydown', (event) => (isPress(event) ? start() : stop()), options);
    document.addEventListener('keyup', (event) => isPress(event) && follow(), options);
    document.addEventListener(
      'pointerdown',
      (event) => {
        stop();
        // The second half of a double press on "Send" would take the focus out of the field.
        if ((event.target as Element).closest('button:disabled')) event.preventDefault();
      },
      options,
    );
    return () => {
      stop();
      listeners.abort();
    };
  }, []);
  return null;
}
