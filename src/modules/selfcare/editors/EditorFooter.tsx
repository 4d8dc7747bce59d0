/*
 * Renders the cancel and save buttons of a sheet and runs the save through `useRunOnce`, which
 * supplies the loading state and hands an error to the callback. The failure text then goes into
 * the alert paragraph, or to `showError` when that paragraph is gone.
 */
import { type ReactNode, useRef, useState } from 'react';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { SheetFooter } from '@/ui/Sheet';
import { useRunOnce } from '@/ui/useRunOnce';
import { failureText } from '../feedback';

interface EditorFooterProps {
  /**
   * Must reject when saving fails, since the rejection is what brings up the failure text.
   */
  onSave: () => Promise<unknown>;
  onCancel: () => void;
  disabled?: boolean;
  icon?: string;
  /** The save button's text. */
  children: ReactNode;
}

/** Cancel and save. It says why a save has failed. */
export function EditorFooter({ onSave, onCancel, disabled, icon, children }: EditorFooterProps) {
  const { t } = useTranslation();
  // React sets this back to null on unmount, which tells the failure callback that the sheet is
  // gone.
  const alert = useRef<HTMLParagraphElement>(null);
  const [failure, setFailure] = useState('');
  const { run, isRunning, hasFailed } = useRunOnce((error) => {
    // The sheet may have been closed while the request was under way.
    (alert.current ? setFailure : showError)(failureText(error));
  });
  return (
    <SheetFooter>
      <p
        ref={alert}
        role="alert"
        className="min-w-full text-center text-sm text-error empty:hidden"
      >
        {hasFailed && failure}
      </p>
      <PrimaryButton variant="secondary" className="px-4" onClick={onCancel}>
        {t('common.cancel')}
      </PrimaryButton>
      <PrimaryButton
        type="submit"
        icon={icon}
        className="min-w-fit px-4"
        disabled={disabled}
        loading={isRunning}
        onClick={() => void run(onSave)}
      >
        {children}
      </PrimaryButton>
    </SheetFooter>
  );
}
