/*
 * Shows the opening slides of the wizard one at a time, with a dot for each to jump to. The
 * position belongs to the parent, which gets each move through onMove. The main button walks
 * through the slides and, on the last one, hands over to the next step of the wizard.
 */
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { WizardStep } from './WizardStep';

/**
 * Declared constant so that the text keys keep their literal types, which t can check. The titles
 * also serve as React keys, so they must differ from each other.
 */
const slides = [
  { icon: 'all_inclusive', title: 'onboarding.slide1Title', text: 'onboarding.slide1Desc' },
  { icon: 'dashboard_customize', title: 'onboarding.slide2Title', text: 'onboarding.slide2Desc' },
  { icon: 'lock_person', title: 'onboarding.slide3Title', text: 'onboarding.slide3Desc' },
] as const;

interface IntroductionProps {
  /**
   * Counted from zero. It lives in the parent, so the slide is remembered when this step is
   * unmounted.
   */
  at: number;
  onMove: (slide: number) => void;
  onNext: () => void;
  onSkip: () => void;
}

export function Introduction({ at, onMove, onNext, onSkip }: IntroductionProps) {
  const { t } = useTranslation();
  // An index outside the list falls back to the first slide instead of failing on undefined.
  const slide = slides[at] ?? slides[0];
  // With three slides, at 0 reads "1 / 3" and the button moves to 1; at 2 it reads "3 / 3" and the
  // button calls onNext.
  const isLast = at === slides.length - 1;
  return (
    <WizardStep
      progress={`${at + 1} / ${slides.length}`}
      onSkip={onSkip}
      icon={slide.icon}
      title={t(slide.title)}
      text={t(slide.text)}
      footer={
        <>
          <div className="flex justify-center">
            {slides.map(({ title }, place) => (
              <button
                key={title}
                type="button"
                onClick={() => onMove(place)}
                aria-label={t(title)}
                aria-current={place === at ? 'step' : undefined}
                className="flex h-11 min-w-8 items-center justify-center rounded-full"
              >
                <span
                  className={`h-2 rounded-full transition-all duration-300 ${place === at ? 'w-7 bg-primary' : 'w-2 bg-outline-variant'}`}
                />
              </button>
            ))}
          </div>
          <PrimaryButton icon="arrow_forward" onClick={isLast ? onNext : () => onMove(at + 1)}>
            {t(isLast ? 'onboarding.nextBtn' : 'common.continue')}
          </PrimaryButton>
        </>
      }
    />
  );
}
