/*
 * Gives the PIN setup and the PIN check their common frame: icon, title, message and a form around
 * the caller's fields. Because the fields sit inside the form, Enter and the submit button take
 * the same path to onSubmit.
 */
import { type ReactNode, useId } from 'react';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { IconButton } from '@/ui/IconButton';
import { IconTile } from '@/ui/IconTile';
import { TONES, type Tone } from '../shared/tones';

interface PinDialogProps {
  icon: string;
  tone?: Tone;
  title: string;
  message: ReactNode;
  /** Without it the dialog can't be dismissed. */
  onClose?: () => void;
  /** Only the close button still dismisses the dialog. */
  isBusy?: boolean;
  onSubmit: () => void;
  children: ReactNode;
}

/**
 * There are two ways out. The frame gets a wrapped onClose that does nothing while isBusy, whereas
 * the close button calls onClose directly. Without onClose the frame gets none and the button
 * isn't drawn.
 */
export function PinDialog({
  icon,
  tone,
  title,
  message,
  onClose,
  isBusy = false,
  onSubmit,
  children,
}: PinDialogProps) {
  const { t } = useTranslation();
  // Ties title and message to the dialog for screen readers, with ids that stay unique if several
  // dialogs are mounted.
  const id = useId();
  return (
    <DialogFrame
      closesUnasked
      placement="sheet"
      onClose={onClose && (() => isBusy || onClose())}
      labelledBy={id}
      describedBy={`${id}-message`}
    >
      <form
        noValidate
        className="sheet-body"
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and reload the page.
          event.preventDefault();
          onSubmit();
        }}
      >
        <div className="flex flex-col items-center gap-2 pt-7 text-center">
          <IconTile icon={icon} color={TONES[tone ?? 'primary']} />
          <h2 id={id} className="text-xl font-bold">
            {title}
          </h2>
          <p id={`${id}-message`} className="text-on-surface-variant">
            {message}
          </p>
        </div>
        {children}
      </form>
      {onClose && (
        <IconButton
          icon="close"
          label={t('common.close')}
          onPress={onClose}
          className="absolute top-3 right-3"
        />
      )}
    </DialogFrame>
  );
}
