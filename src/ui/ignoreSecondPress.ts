import type { MouseEvent } from 'react';

const DOUBLE_TAP_MS = 500;
let lastTap = Number.NEGATIVE_INFINITY;

/**
 * The `onClickCapture` of a button that removes its row without asking: the second half of a double press
 * would hit the row that has moved up.
 */
export function ignoreSecondPress(event: MouseEvent) {
  const { detail, timeStamp, nativeEvent } = event;
  let isSecond = detail > 1;
  // Phones count each tap as a first one. Without a pointer it was a key.
  if (detail > 0 && (nativeEvent as PointerEvent).pointerType !== 'mouse') {
    isSecond ||= timeStamp - lastTap < DOUBLE_TAP_MS;
    lastTap = timeStamp;
  }
  if (isSecond) event.stopPropagation();
}
