import { useEffect, useId } from 'react';
import { useModalBackHandler } from '../useModalBackHandler';

const open: string[] = [];

/** Back closes only the topmost dialog: leaving a date picker must not discard the form under it. */
export function useCloseOnBack(onClose: (() => void) | undefined) {
  const id = useId();
  const isOn = onClose !== undefined;
  useEffect(() => {
    if (!isOn) return undefined;
    open.push(id);
    return () => void open.splice(open.indexOf(id), 1);
  }, [isOn, id]);
  useModalBackHandler(isOn, () => {
    if (open.at(-1) === id) onClose?.();
  });
}
