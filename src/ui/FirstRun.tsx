import { type ReactNode, useId, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from './dialog/DialogFrame';
import { Icon } from './Icon';
import { PrimaryButton } from './PrimaryButton';
import { SaveFailed } from './SaveButton';
import { Dots, type Slide, SlideCard } from './Slides';
import { useRunOnce } from './useRunOnce';
import { useStepFocus } from './useStepFocus';

interface FirstRunProps {
  slides: readonly Slide[];
  /**
   * Stores only that the first run is done: defaults would replace what the user has chosen on another device.
   * Skipping and finishing exclude each other, and each runs once unless it fails.
   */
  onSkip: () => unknown;
  onFinish: () => unknown;
  /** Replaces the default error message. */
  onError?: (error: unknown) => void;
  /** True while the set-up step is incomplete. */
  cannotFinish?: boolean;
  finishLabel?: string;
  finishIcon?: string;
  /** Names the set-up step in its header. */
  setupLabel?: string;
  /** The fields of the set-up step; without them the last slide finishes. */
  children?: ReactNode;
}

/** The layer over a module's page the first time somebody opens it: slides, then perhaps one form. */
export function FirstRun({
  slides,
  onSkip,
  onFinish,
  onError,
  cannotFinish,
  finishLabel,
  finishIcon = 'check_circle',
  setupLabel,
  children,
}: FirstRunProps) {
  const { t } = useTranslation();
  const id = useId();
  const [step, setStep] = useState(0);
  const { run, isRunning, hasFailed } = useRunOnce(onError);

  const header = useRef<HTMLDivElement>(null);
  const content = useStepFocus<HTMLDivElement>(step, step === slides.length);
  // On a small screen the button that leads on is reached by scrolling; the next step begins at its top.
  useLayoutEffect(() => {
    if (step > 0) header.current?.scrollIntoView?.({ block: 'end' });
  }, [step]);

  const slide = slides[step];
  const isLastStep = step === slides.length - (children ? 0 : 1);
  const next = () => {
    if (isLastStep) void run(onFinish);
    else setStep(step + 1);
  };

  return (
    <DialogFrame placement="full" labelledBy={slide ? `${id}-title` : undefined} label={setupLabel}>
      <form
        noValidate
        onSubmit={(event) => event.preventDefault()}
        className="mx-auto flex min-h-full w-full max-w-lg flex-col px-5 py-4"
      >
        <div
          ref={header}
          className="grid min-h-11 grid-cols-[1fr_auto_1fr] items-center text-[min(0.875rem,6vw)]"
        >
          {step > 0 ? (
            <button
              type="button"
              onClick={() => setStep(step - 1)}
              aria-label={t('common.back')}
              className="-ml-2 flex size-11 items-center justify-center rounded-full hover:bg-surface-container-high"
            >
              <Icon name="arrow_back" />
            </button>
          ) : (
            <span />
          )}
          <span className="text-center font-medium text-on-surface-variant tabular-nums">
            {slide ? `${step + 1} / ${slides.length}` : setupLabel}
          </span>
          <button
            type="button"
            disabled={isRunning}
            onClick={() => void run(onSkip)}
            className="-mr-2 min-h-11 justify-self-end rounded-full px-3 font-semibold text-primary hover:bg-primary/10"
          >
            {t('common.skip')}
          </button>
        </div>

        {/* Stays mounted: screen readers only announce changes inside an existing live region. */}
        <div aria-live={slide ? 'polite' : 'off'} className="flex flex-1 flex-col">
          <div
            key={step}
            ref={content}
            className="flex flex-1 animate-step-in flex-col justify-center gap-5 py-6 outline-none"
          >
            {slide ? <SlideCard slide={slide} titleId={`${id}-title`} /> : children}
          </div>
        </div>

        {slide && <Dots count={slides.length} current={step} onSelect={setStep} />}
        {hasFailed && !onError && <SaveFailed />}
        <PrimaryButton
          type="submit"
          onClick={next}
          disabled={isLastStep && cannotFinish}
          loading={isRunning}
          loadingText={t('common.saving')}
          icon={
            isLastStep ? finishIcon : step < slides.length - 1 ? 'arrow_forward' : 'rocket_launch'
          }
        >
          {isLastStep
            ? (finishLabel ?? t('common.continue'))
            : t(step < slides.length - 1 ? 'common.next' : 'common.continue')}
        </PrimaryButton>
      </form>
    </DialogFrame>
  );
}
