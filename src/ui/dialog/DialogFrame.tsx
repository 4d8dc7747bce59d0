import { type ReactNode, type SyntheticEvent, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { stayAboveKeyboard } from './keyboard';
import { playLeaving } from './leave';
import { openDialog } from './stack';
import { useCloseOnBack } from './useCloseOnBack';

interface DialogFrameProps {
  /** Called by Escape, by the device's Back and by a press outside; without it only the content closes the dialog. */
  onClose?: () => void;
  label?: string;
  labelledBy?: string;
  describedBy?: string;
  /** From the bottom edge on phones, in the middle everywhere, over the whole page, at the right edge or the top. */
  placement?: 'sheet' | 'centre' | 'full' | 'drawer' | 'top';
  wide?: boolean;
  tall?: boolean;
  children: ReactNode;
}

/** Events bubble through React's tree: a press in a dialog is none on the card that holds it. */
const stop = (event: SyntheticEvent) => event.stopPropagation();

/**
 * Backdrop and panel of every dialog: focus kept inside and given back, Escape and a press outside close,
 * enter and leave animation. It is open as long as it is mounted.
 */
export function DialogFrame({
  onClose,
  label,
  labelledBy,
  describedBy,
  placement = 'centre',
  wide,
  tall,
  children,
}: DialogFrameProps) {
  const layer = useRef<HTMLDivElement>(null);
  const panel = useRef<HTMLDivElement>(null);
  const close = useRef(onClose);
  const [opener] = useState(() => document.activeElement);
  useCloseOnBack(onClose);

  useLayoutEffect(() => {
    close.current = onClose;
  });

  useLayoutEffect(() => {
    const element = layer.current;
    if (!element || !panel.current) return;
    const giveBack = openDialog(panel.current, opener, () => close.current?.());
    const letGo = stayAboveKeyboard(element);
    return () => {
      letGo();
      giveBack();
      playLeaving(element);
    };
  }, [opener]);

  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps events in, takes none itself
    <div
      ref={layer}
      data-placement={placement}
      className="dialog-layer"
      onClick={stop}
      onKeyDown={stop}
      onSubmit={stop}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: Escape does the same for the keyboard */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the same */}
      <div className="dialog-backdrop" onClick={onClose} />
      <div
        ref={panel}
        role="dialog"
        aria-modal="true"
        aria-label={labelledBy ? undefined : label}
        aria-labelledby={labelledBy}
        aria-describedby={describedBy}
        tabIndex={-1}
        data-wide={wide || undefined}
        data-tall={tall || undefined}
        className="dialog-panel"
      >
        {children}
      </div>
    </div>,
    document.body,
  );
}
