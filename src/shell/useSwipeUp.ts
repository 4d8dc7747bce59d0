import { type PointerEvent, useRef } from 'react';

const ELASTIC = 0.4;
const FAR = 30;
/** In px per ms. */
const FAST = 0.2;
/** In px. A finger that only presses a button moves as much. */
const STILL = 5;

/** Handlers for an element that follows the finger a little. `onSwipe` is called after a push upwards. */
export function useSwipeUp(onSwipe: () => void) {
  const start = useRef<{ y: number; at: number }>(undefined);

  const end = (event: PointerEvent<HTMLElement>) => {
    const from = start.current;
    start.current = undefined;
    event.currentTarget.style.translate = '';
    return from;
  };

  return {
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      start.current = { y: event.clientY, at: event.timeStamp };
    },
    onPointerMove: (event: PointerEvent<HTMLElement>) => {
      if (!start.current) return;
      const distance = event.clientY - start.current.y;
      if (Math.abs(distance) < STILL) return;
      const { currentTarget, pointerId } = event;
      if (!currentTarget.hasPointerCapture(pointerId)) currentTarget.setPointerCapture(pointerId);
      currentTarget.style.translate = `0 ${distance * ELASTIC}px`;
    },
    onPointerUp: (event: PointerEvent<HTMLElement>) => {
      const from = end(event);
      if (!from) return;
      const raised = from.y - event.clientY;
      const speed = raised / Math.max(event.timeStamp - from.at, 1);
      if (raised > FAR || (raised > STILL && speed > FAST)) onSwipe();
    },
    onPointerCancel: end,
  };
}
