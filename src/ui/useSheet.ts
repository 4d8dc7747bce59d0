import { useCallback, useState } from 'react';

declare const fromUseSheet: unique symbol;

/** The `close` of `useSheet`. Editors ask for this type, so that a plain state setter does not compile. */
export type CloseSheet = (() => void) & { readonly [fromUseSheet]: true };

/**
 * Which sheet or dialog is open: `const [sheet, open, close] = useSheet<Row>()`.
 * Each `close` belongs to one opening, so a save that answers late cannot close a sheet opened since.
 */
export function useSheet<Value = true>() {
  const [opening, setOpening] = useState<{ value: Value }>();
  const open = useCallback((value: Value) => setOpening({ value }), []);
  const close = useCallback(
    () => setOpening((current) => (current === opening ? undefined : current)),
    [opening],
  );
  return [opening?.value, open, close as CloseSheet] as const;
}
