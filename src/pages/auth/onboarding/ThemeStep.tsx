/*
 * Lets the user pick between light and dark mode in one step of the onboarding. It holds no state:
 * `dark` says which button looks pressed, a click hands the other value up through `onChoose`, and
 * the choice shows once the parent renders again with it. Choosing doesn't move on; only the
 * footer button calls `onNext`.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { WizardStep } from './WizardStep';

const modes = [
  { dark: false, icon: 'light_mode', name: 'onboarding.lightMode' },
  { dark: true, icon: 'dark_mode', name: 'onboarding.darkMode' },
] as const;

interface ThemeStepProps {
  dark: boolean;
  onChoose: (dark: boolean) => void;
  onNext: () => void;
  onBack: () => void;
  onSkip: () => void;
}

/**
 * `ways` is what remains of the props, `onBack` and `onSkip`, and goes to `WizardStep` untouched,
 * which draws those two buttons.
 */
export function ThemeStep({ dark, onChoose, onNext, ...ways }: ThemeStepProps) {
  const { t } = useTranslation();
  return (
    <WizardStep
      {...ways}
      progress={t('onboarding.themeStep')}
      icon="palette"
      title={t('onboarding.themeTitle')}
      text={t('onboarding.themeDesc')}
      footer={
        <PrimaryButton icon="arrow_forward" onClick={onNext}>
          {t('onboarding.nextBtn')}
        </PrimaryButton>
      }
    >
      <div className="grid grid-pairs gap-3">
        {modes.map((mode) => (
          <button
            key={mode.name}
            type="button"
            aria-pressed={mode.dark === dark}
            onClick={() => onChoose(mode.dark)}
            className={`flex min-h-32 flex-col items-center justify-center gap-3 rounded-3xl border-2 font-semibold transition-colors ${mode.dark === dark ? 'border-primary bg-primary/10 text-primary' : 'border-outline-variant/60 bg-surface hover:bg-surface-container'}`}
          >
            <Icon name={mode.icon} size={36} />
            {t(mode.name)}
          </button>
        ))}
      </div>
    </WizardStep>
  );
}
