/*
 * Lets components below the gate ask for the PIN through one shared dialog: the request is held as
 * sheet state, and its action runs with the PIN once that has been verified.
 */
import { createContext, type ReactNode, use, useCallback } from 'react';
import { useSheet } from '@/ui/useSheet';
import { AdminPinVerifyModal } from './AdminPinVerifyModal';

type RequestPin = (actionName: string, action: (pin: string) => void) => void;

/**
 * The default throws when called, not when read, so a component outside a gate still renders and
 * fails only on asking.
 */
const PinContext = createContext<RequestPin>(() => {
  throw new Error('A guarded action needs a PinGate above it');
});

/** Runs an action once the staff member has entered the PIN. Every action asks again. */
export const useRequestPin = () => use(PinContext);

export function PinGate({ children }: { children: ReactNode }) {
  const [request, open, close] = useSheet<{
    actionName: string;
    onVerify: (pin: string) => void;
  }>();
  // Keeps the context value the same while open is, so showing the dialog doesn't rerender the
  // components that use the context.
  const requestPin = useCallback<RequestPin>(
    (actionName, onVerify) => open({ actionName, onVerify }),
    [open],
  );
  return (
    <PinContext value={requestPin}>
      {children}
      {request && <AdminPinVerifyModal {...request} onClose={close} />}
    </PinContext>
  );
}
