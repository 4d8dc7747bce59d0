import { type ReactNode, type SyntheticEvent, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { lazySheet } from '../lazySheet';
import { stayAboveKeyboard } from './keyboard';
import { playLeaving } from './leave';
import { openDialog } from './stack';
import { useCloseOnBack } from './useCloseOnBack';
import { useUnsavedInput } from './useUnsavedInput';

/** It is a dialog itself, and both files can't import each other. */
const DiscardQuestion = lazySheet(async () => (await import('../DiscardQuestion')).DiscardQuestion);

interface DialogFrameProps {
  /** Called by Escape, by the device's Back and by a press outside; without it only the content closes the dialog. */
  onClose?: () => void;
  /** Closes without a question although something was entered, since nothing of worth is lost. */
  closesUnasked?: boolean;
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
 * enter and leave animation. It is open as long as it is mounted. Once something has been entered in a sheet
 * that can be saved, Escape, Back and a swipe ask first, and a press outside does nothing.
 */
export function DialogFrame({
  onClose,
  closesUnasked,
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
  const [opener] = useState(() => document.activeElement);
  const [isAsking, setAsking] = useState(false);
  const { hasInput, listeners } = useUnsavedInput(panel);
  const asksFirst = () => placement === 'sheet' && !closesUnasked && hasInput();
  const leave = onClose && (() => (asksFirst() ? setAsking(true) : onClose()));
  const discard = () => {
    setAsking(false);
    onClose?.();
  };
  const close = useRef(leave);
  useCloseOnBack(leave);

  useLayoutEffect(() => {
    close.current = leave;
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
      <div className="dialog-backdrop" onClick={() => asksFirst() || onClose?.()} />
      <div
        ref={panel}
        {...listeners}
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
      {isAsking && <DiscardQuestion onDiscard={discard} onClose={() => setAsking(false)} />}
    </div>,
    document.body,
  );
}
