import type { ReactNode } from 'react';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from './PrimaryButton';
import { useRunOnce } from './useRunOnce';

interface SaveButtonProps {
  /** The button waits for the promise and can't be pressed again until then. */
  onPress: () => unknown;
  /** Replaces the default error message. */
  onError?: (error: unknown) => void;
  /** What keeps the form from being saved, shown above the button. */
  error?: string;
  disabled?: boolean;
  icon?: string;
  className?: string;
  /** "Save" unless given. */
  children?: ReactNode;
}

export function SaveButton({
  onPress,
  onError,
  error,
  disabled,
  icon,
  className,
  children,
}: SaveButtonProps) {
  const { t } = useTranslation();
  const { run, isRunning, hasFailed, wasOffline } = useRunOnce(onError);
  return (
    <div data-footer>
      {error ? (
        <FormError>{error}</FormError>
      ) : (
        hasFailed && !onError && <SaveFailed wasOffline={wasOffline} />
      )}
      <PrimaryButton
        type="submit"
        onClick={() => void run(onPress)}
        loading={isRunning}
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

export function SaveFailed({ wasOffline = false }) {
  const { t } = useTranslation();
  return (
    <FormError>{t(`common.controls.${wasOffline ? 'needsConnection' : 'saveFailed'}`)}</FormError>
  );
}

function FormError({ children }: { children: string }) {
  return (
    <p role="alert" className="mb-3 text-center text-sm text-error">
      {children}
    </p>
  );
}
