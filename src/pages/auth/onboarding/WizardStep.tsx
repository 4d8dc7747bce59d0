import { type ReactNode, useEffect, useRef } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';

interface WizardStepProps {
  /** What stands in the middle of the header: how far one has come. */
  progress: string;
  onBack?: () => void;
  /** The last step has nothing left to skip. */
  onSkip?: () => void;
  icon: string;
  title: string;
  text: ReactNode;
  /** The choices of the step. */
  children?: ReactNode;
  /** Within reach of the thumb. */
  footer: ReactNode;
}

export function WizardStep({
  progress,
  onBack,
  onSkip,
  icon,
  title,
  text,
  children,
  footer,
}: WizardStepProps) {
  const { t } = useTranslation();
  const heading = useRef<HTMLHeadingElement>(null);

  useEffect(() => {
    // The button that led to this step went with the last one.
    if (document.activeElement === document.body) heading.current?.focus();
  }, []);

  return (
    <>
      <header className="fixed-scale grid min-h-11 grid-cols-[1fr_auto_1fr] items-center gap-2">
        <div>
          {onBack && (
            <button
              type="button"
              onClick={onBack}
              aria-label={t('common.back')}
              className="-ml-2 flex size-11 items-center justify-center rounded-full transition-colors hover:bg-on-surface/5"
            >
              <Icon name="arrow_back" />
            </button>
          )}
        </div>
        <p className="rounded-full bg-primary/10 px-3 py-1.5 text-center text-[min(0.75rem,4vw)] leading-snug font-semibold text-primary tabular-nums">
          {progress}
        </p>
        {onSkip && (
          <button
            type="button"
            onClick={onSkip}
            className="-mr-2 min-h-11 justify-self-end rounded-full px-3 text-[min(0.875rem,6.5vw)] font-semibold text-primary transition-colors hover:bg-primary/10"
          >
            {t('common.skip')}
          </button>
        )}
      </header>
      <div className="my-auto py-6">
        {/* Stays mounted: screen readers only announce changes inside an existing live region. */}
        <div aria-live="polite">
          <div key={title} className="flex animate-step-in flex-col items-center text-center">
            <span className="mb-6 flex size-24 items-center justify-center rounded-4xl bg-primary/10 text-primary">
              <Icon name={icon} size={48} />
            </span>
            <h1 ref={heading} tabIndex={-1} className="text-2xl font-bold outline-none">
              {title}
            </h1>
            <p className="mt-3 max-w-sm text-on-surface-variant">{text}</p>
          </div>
        </div>
        {children && <div className="mt-8 animate-step-in">{children}</div>}
      </div>
      <footer className="space-y-3">{footer}</footer>
    </>
  );
}
