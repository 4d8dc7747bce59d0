import { useEffect, useState } from 'react';
import { useModalBackHandler } from '../useModalBackHandler';

let rendered = 0;
const open = new Set<number>();

/** Back closes only the topmost dialog: leaving a date picker must not discard the form under it. */
export function useCloseOnBack(onClose: (() => void) | undefined) {
  const [place] = useState(() => ++rendered);
  const isOn = onClose !== undefined;
  useEffect(() => {
    if (!isOn) return undefined;
    open.add(place);
    return () => void open.delete(place);
  }, [isOn, place]);
  useModalBackHandler(isOn, () => {
    if (Math.max(...open) === place) onClose?.();
  });
}
