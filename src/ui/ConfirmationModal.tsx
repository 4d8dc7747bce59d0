/*
 * Asks the user to confirm an action, if wanted only after typing a given word. The outer
 * component decides whether the dialog exists at all, and the inner one holds the typed text and
 * draws it. Confirming only calls `onConfirm`; closing is left to the caller, who can keep the
 * dialog open with `isBusy` while the work runs.
 */
import { type ReactNode, useId, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from './dialog/DialogFrame';
import { Icon } from './Icon';
import { IconButton } from './IconButton';
import { Spinner } from './Spinner';
import { TextInput } from './TextInput';

interface ConfirmationModalProps {
  isOpen: boolean;
  onClose: () => void;
  /** The caller closes the dialog when it is done. */
  onConfirm: () => void;
  title: ReactNode;
  message?: ReactNode;
  icon?: string;
  confirmText?: string;
  cancelText?: string;
  /**
   * Background and text classes of the confirm button. They replace the colours that
   * `isDestructive` would choose, and the tint of the whole dialog follows them.
   */
  confirmColorClass?: string;
  /** Confirming takes typing this word first, in capitals or not. */
  requireTypedWord?: string | null;
  isDestructive?: boolean;
  /** The confirmed work is under way. */
  isBusy?: boolean;
}

/**
 * The inner component is mounted only while the dialog is open, so the typed word is gone when it
 * opens again and has to be entered anew.
 */
export function ConfirmationModal({ isOpen, ...dialog }: ConfirmationModalProps) {
  return isOpen ? <Confirmation {...dialog} /> : null;
}

function Confirmation({
  onClose,
  onConfirm,
  title,
  message,
  icon = 'delete',
  confirmText,
  cancelText,
  confirmColorClass,
  requireTypedWord,
  isDestructive = true,
  isBusy = false,
}: Omit<ConfirmationModalProps, 'isOpen'>) {
  const { t } = useTranslation();
  const id = useId();
  // Enter in the field acts as a click on the submit button, so it confirms too, but not while
  // that button is disabled.
  const [typed, setTyped] = useState('');

  // Null, a missing word and one of mere spaces all become the empty text, which means that
  // nothing has to be typed and no field is shown.
  const word = requireTypedWord?.trim() ?? '';
  // Spaces around the typed text don't count: for the word `Delete`, typing ` delete ` gives
  // `delete` on both sides and enables the button.
  const confirmed = word === '' || typed.trim().toLowerCase() === word.toLowerCase();
  const color =
    confirmColorClass || (isDestructive ? 'bg-error text-on-error' : 'bg-primary text-on-primary');
  // Read from the class text and not from `isDestructive`, so that icon, glow and shadow match the
  // button. With `bg-primary text-on-primary` passed in, the dialog looks harmless even though
  // `isDestructive` is true by default.
  const warns = color.includes('error');

  return (
    <DialogFrame onClose={onClose} labelledBy={`${id}-title`} describedBy={`${id}-message`}>
      <div
        className={`pointer-events-none absolute -top-16 -right-16 size-48 rounded-full blur-3xl ${warns ? 'bg-error/15' : 'bg-primary/15'}`}
      />
      <IconButton
        icon="close"
        label={t('common.close')}
        onPress={onClose}
        className="absolute top-3 right-3 z-10"
      />
      <form
        noValidate
        onSubmit={(event) => event.preventDefault()}
        className="relative flex flex-col items-center px-6 pt-8 pb-6 text-center wrap-anywhere"
      >
        <span
          className={`mb-4 flex size-16 items-center justify-center rounded-2xl ${warns ? 'bg-error/15 text-error' : 'bg-primary/15 text-primary'}`}
        >
          <Icon name={icon} size={32} />
        </span>
        <h2 id={`${id}-title`} className="text-xl font-bold">
          {title}
        </h2>
        <div id={`${id}-message`} className="mt-2 text-on-surface-variant">
          {message}
        </div>
        {word !== '' && (
          <div className="mt-5 w-full text-left">
            <TextInput
              label={t('common.typeToConfirm', { word })}
              placeholder={word}
              value={typed}
              onChange={(event) => setTyped(event.target.value)}
              autoComplete="off"
              autoCapitalize="none"
              spellCheck={false}
            />
          </div>
        )}
        <div className="mt-6 flex w-full flex-row-reverse flex-wrap gap-3 *:min-h-12 *:max-w-full *:min-w-fit *:flex-1 *:rounded-full *:px-4 *:py-2 *:font-semibold *:transition">
          <button
            type="submit"
            onClick={onConfirm}
            disabled={!confirmed || isBusy}
            aria-busy={isBusy || undefined}
            className={`flex items-center justify-center gap-2 shadow-lg enabled:hover:brightness-110 enabled:active:scale-[0.98] disabled:opacity-50 ${warns ? 'shadow-error/25' : 'shadow-primary/25'} ${color}`}
          >
            {isBusy && <Spinner size="sm" color="border-current border-t-transparent" />}
            {confirmText || t('common.delete')}
          </button>
          <button
            type="button"
            onClick={onClose}
            className="border border-outline-variant hover:bg-surface-container active:scale-[0.98]"
          >
            {cancelText || t('common.cancel')}
          </button>
        </div>
      </form>
    </DialogFrame>
  );
}
