/*
 * Renders the end of a form: an error line, an optional cancel button and a submit button that
 * runs the save through `useRunOnce`. The state of that run drives the button's loading look and
 * the failure text above it. The form's own `error` takes precedence over a failed save, and a
 * caller that passes `onError` gets no failure text here.
 */
import type { ReactNode } from 'react';
import { type TextKey, useTranslation } from '@/core/texts';
import { PrimaryButton } from './PrimaryButton';
import { useRunOnce } from './useRunOnce';

interface SaveButtonProps {
  /** The button waits for the promise and can't be pressed again until then. */
  onPress: () => unknown;
  /** Replaces the default error message. */
  onError?: (error: unknown) => void;
  /** What keeps the form from being saved, shown above the button. */
  error?: string;
  /**
   * Concerns the submit button alone; "Cancel" stays usable.
   */
  disabled?: boolean;
  /** Adds "Cancel" beside it. */
  onCancel?: () => void;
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
  onCancel,
  icon,
  className,
  children,
}: SaveButtonProps) {
  const { t } = useTranslation();
  const { run, isRunning, hasFailed, reason } = useRunOnce(onError);
  return (
    <div data-footer>
      {error ? (
        <FormError>{error}</FormError>
      ) : (
        hasFailed && !onError && <SaveFailed reason={reason} />
      )}
      <div className="flex flex-wrap gap-3 *:flex-1">
        {onCancel && (
          <PrimaryButton variant="secondary" onClick={onCancel}>
            {t('common.cancel')}
          </PrimaryButton>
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
    </div>
  );
}

/**
 * The default also applies to `reason={undefined}`, so a failure without a known reason still gets
 * a text.
 */
export function SaveFailed({ reason = 'common.controls.saveFailed' }: { reason?: TextKey }) {
  const { t } = useTranslation();
  return <FormError>{t(reason)}</FormError>;
}

function FormError({ children }: { children: string }) {
  return (
    <p role="alert" className="mb-3 text-center text-sm text-error">
      {children}
    </p>
  );
}
