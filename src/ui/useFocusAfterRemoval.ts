import { useEffect, useRef } from 'react';

/** A ref for what takes the focus when that has gone with a removed row. It needs `tabIndex={-1}`. */
export function useFocusAfterRemoval<Place extends HTMLElement>(rows: number) {
  const place = useRef<Place>(null);
  const before = useRef(rows);
  useEffect(() => {
    if (rows < before.current && document.activeElement === document.body) {
      place.current?.focus({ preventScroll: true });
    }
    before.current = rows;
  }, [rows]);
  return place;
}
