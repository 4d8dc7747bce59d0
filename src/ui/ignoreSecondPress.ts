import type { MouseEvent as ReactMouseEvent } from 'react';

const DOUBLE_TAP_MS = 350;
/** How far from the first tap the finger may land, in pixels. */
const DOUBLE_TAP_REACH = 40;

/**
 * The `onClickCapture` of a button that removes its row without asking: the second half of a double press
 * would hit whatever has moved there.
 */
export function ignoreSecondPress(event: ReactMouseEvent) {
  if (event.detail > 1 && isMouse(event.nativeEvent)) event.stopPropagation();
  // Without a pointer it was a key.
  else if (event.detail > 0) stopSecond(event.nativeEvent);
}

const isMouse = (event: MouseEvent) => (event as PointerEvent).pointerType === 'mouse';

function stopSecond(first: MouseEvent) {
  const listen = (next: MouseEvent) => {
    if (!isSecond(first, next)) return;
    next.stopPropagation();
    next.preventDefault();
    stopSecond(first);
  };
  window.addEventListener('click', listen, { capture: true, once: true });
  // Nor does it take the focus.
  const hold = (next: MouseEvent) => {
    if (next.detail > 1 || isSecond(first, next)) next.preventDefault();
  };
  window.addEventListener('mousedown', hold, { capture: true, once: true });
}

function isSecond(first: MouseEvent, next: MouseEvent) {
  if (isMouse(next)) return next.detail > 1;
  // Browsers differ in how they count taps.
  return (
    next.detail > 0 &&
    next.timeStamp - first.timeStamp < DOUBLE_TAP_MS &&
    Math.hypot(next.clientX - first.clientX, next.clientY - first.clientY) < DOUBLE_TAP_REACH
  );
}
