import { useEffect, useRef } from 'react';

/**
 * A ref for what takes the focus when that has gone with a removed row or button: whenever one of these counts has
 * become smaller. It needs `tabIndex={-1}`.
 */
export function useFocusAfterRemoval<Place extends HTMLElement>(...counts: number[]) {
  const place = useRef<Place>(null);
  const before = useRef(counts);
  useEffect(() => {
    const hasRemoved = before.current.some((count, at) => (counts[at] as number) < count);
    before.current = counts;
    if (hasRemoved && document.activeElement === document.body) {
      place.current?.focus({ preventScroll: true });
    }
  });
  return place;
}
