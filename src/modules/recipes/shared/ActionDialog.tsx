import type { ComponentProps } from 'react';
import { showFailure } from '@/core/notices/failure';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { useRunOnce } from '@/ui/useRunOnce';

type Texts = Omit<ComponentProps<typeof ConfirmationModal>, 'isOpen' | 'isBusy' | 'onConfirm'>;

interface ActionDialogProps extends Texts {
  action: () => Promise<unknown>;
  /** What the toast says when the action fails. */
  failure: string | ((error: unknown) => string);
  /** Called after the action, whether it has succeeded or not. */
  onSettled?: () => void;
}

/** Asks, runs the action once, and closes when it has ended. */
export function ActionDialog({ action, failure, onSettled, ...dialog }: ActionDialogProps) {
  const { run, isRunning } = useRunOnce((error) =>
    showFailure(typeof failure === 'string' ? failure : failure(error), error),
  );
  const finish = () => {
    dialog.onClose();
    onSettled?.();
  };
  return (
    <ConfirmationModal
      {...dialog}
      isOpen
      isBusy={isRunning}
      onConfirm={() => void run(() => action().finally(finish))}
    />
  );
}
