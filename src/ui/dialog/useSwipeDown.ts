import { type PointerEvent, type RefObject, useRef } from 'react';
import { leaveTopmost } from './stack';

const FAR = 110;
const FAST = 0.5;

/** Handlers for the part of a sheet that a finger can pull down to close it; `panel` follows the finger. */
export function useSwipeDown(panel: RefObject<HTMLElement | null>) {
  const start = useRef<{ y: number; at: number }>(undefined);

  const follow = (distance: number | undefined) => {
    const moved = panel.current?.closest<HTMLElement>('.dialog-panel');
    if (!moved) return;
    moved.toggleAttribute('data-dragged', distance !== undefined);
    moved.style.translate = distance ? `0 ${distance}px` : '';
  };

  return {
    onPointerDown: (event: PointerEvent) => {
      if (event.pointerType === 'mouse' || window.matchMedia('(width >= 48rem)').matches) return;
      start.current = { y: event.clientY, at: event.timeStamp };
    },
    onPointerMove: (event: PointerEvent) => {
      if (start.current) follow(Math.max(event.clientY - start.current.y, 0));
    },
    onPointerUp: (event: PointerEvent) => {
      if (!start.current) return;
      const distance = event.clientY - start.current.y;
      const speed = distance / Math.max(event.timeStamp - start.current.at, 1);
      start.current = undefined;
      if (distance > FAR || (distance > 30 && speed > FAST)) leaveTopmost();
      // One that has closed leaves from where it is, one that asks first goes back to its place.
      setTimeout(() => follow(undefined));
    },
    onPointerCancel: () => {
      start.current = undefined;
      follow(undefined);
    },
  };
}
