import { type PointerEvent, useRef } from 'react';

interface Drag {
  startX: number;
  x: number;
  at: number;
  /** px/s, over the last movement. */
  speed: number;
  moving: boolean;
}

/** 1 for a week forward, -1 for a week back, 0 for neither. Leftward counts first. */
export function weekStep(distance: number, speed: number): -1 | 0 | 1 {
  if (distance < -50 || speed < -300) return 1;
  return distance > 50 || speed > 300 ? -1 : 0;
}

/** Sideways dragging with mouse or finger; the element follows loosely and springs back. */
export function useWeekSwipe(onStep: (weeks: -1 | 1) => void) {
  const drag = useRef<Drag>(undefined);

  const end = (event: PointerEvent<HTMLElement>, counts: boolean) => {
    const done = drag.current;
    drag.current = undefined;
    event.currentTarget.style.translate = '';
    if (!done?.moving || !counts) return;
    // A finger that rested before it was lifted didn't fling.
    const speed = event.timeStamp - done.at > 100 ? 0 : done.speed;
    const weeks = weekStep(done.x - done.startX, speed);
    if (weeks !== 0) onStep(weeks);
  };

  return {
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      const x = event.clientX;
      drag.current = { startX: x, x, at: event.timeStamp, speed: 0, moving: false };
    },
    onPointerMove: (event: PointerEvent<HTMLElement>) => {
      // A mouse may have been let go outside the strip, or over a menu of the browser.
      if (event.buttons === 0) drag.current = undefined;
      const now = drag.current;
      if (!now) return;
      if (!now.moving && Math.abs(event.clientX - now.startX) > 6) {
        now.moving = true;
        // From here on the press belongs to the strip, not to the day under the finger.
        event.currentTarget.setPointerCapture?.(event.pointerId);
      }
      const passed = event.timeStamp - now.at;
      if (passed > 0) now.speed = ((event.clientX - now.x) / passed) * 1000;
      now.x = event.clientX;
      now.at = event.timeStamp;
      if (now.moving) event.currentTarget.style.translate = `${(now.x - now.startX) * 0.12}px`;
    },
    onPointerUp: (event: PointerEvent<HTMLElement>) => end(event, true),
    onPointerCancel: (event: PointerEvent<HTMLElement>) => end(event, false),
  };
}
