import { type ReactNode, useRef, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from './PrimaryButton';

interface SaveButtonProps {
  /** The button waits for the promise and can't be pressed again until then. */
  onPress: () => unknown;
  /** Takes over from the button's own line about a failure. */
  onError?: (error: unknown) => void;
  disabled?: boolean;
  icon?: string;
  className?: string;
  /** "Save" unless given. */
  children?: ReactNode;
}

export function SaveButton({
  onPress,
  onError,
  disabled,
  icon,
  className,
  children,
}: SaveButtonProps) {
  const { t } = useTranslation();
  const busy = useRef(false);
  const [state, setState] = useState<'ready' | 'saving' | 'failed'>('ready');

  const press = async () => {
    // State arrives with the next drawing, too late for the second half of a double press.
    if (busy.current) return;
    busy.current = true;
    setState('saving');
    try {
      await onPress();
      setState('ready');
    } catch (error) {
      console.error('Saving failed:', error);
      setState(onError ? 'ready' : 'failed');
      onError?.(error);
    } finally {
      busy.current = false;
    }
  };

  return (
    <div data-footer>
      {state === 'failed' && (
        <p role="alert" className="mb-3 text-center text-sm text-error">
          {t('common.controls.saveFailed')}
        </p>
      )}
      <PrimaryButton
        type="submit"
        onClick={() => void press()}
        loading={state === 'saving'}
        loadingText={t('common.saving')}
        disabled={disabled}
        icon={icon}
        className={className}
      >
        {children ?? t('common.save')}
      </PrimaryButton>
    </div>
  );
}
